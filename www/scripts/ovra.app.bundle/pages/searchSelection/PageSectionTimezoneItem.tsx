import { type Clock, deviceClock, type Moment } from '@brinmoor/recordings';
import { PageSectionEditableItem } from '../../common/pageSections/PageSectionEditableItem';
import { EditIcon } from './EditIcon';

type PageSectionTimezoneItemProps = {
  start: Moment;
  /** That of the recorder. Without one there is nothing to choose. */
  foreignClock?: Clock;
  onChange: (clock: Clock) => void;
};

/** Says by which clock the start is meant, and changes it. */
export function PageSectionTimezoneItem({
  start: { instant, clock },
  foreignClock,
  onChange,
}: PageSectionTimezoneItemProps) {
  const isForeign = clock.isOfRecorder;
  const text = `${isForeign ? KZ._('Server Time') : KZ._('Client Time')} (${clock.zoneText(instant)})`;
  return (
    <PageSectionEditableItem
      name={KZ.N_('Timezone')}
      value={text}
      disabled={!foreignClock}
      control={<EditIcon />}
      onTap={() => foreignClock && onChange(isForeign ? deviceClock : foreignClock)}
    >
      {text}
    </PageSectionEditableItem>
  );
}
