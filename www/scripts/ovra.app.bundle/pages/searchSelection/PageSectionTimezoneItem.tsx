import { Clock, deviceClock } from '@brinmoor/recordings';
import { PageSectionEditableItem } from '../../common/pageSections/PageSectionEditableItem';
import { EditIcon } from './EditIcon';

type PageSectionTimezoneItemProps = {
  start: Date;
  /** That of the recorder in hours. Without one there is nothing to choose. */
  timezoneOffset?: number;
  /** Whether the start is meant in it. */
  timezoneOffsetApplied: boolean;
  onChange: (timezoneOffsetApplied: boolean) => void;
};

/** Says in which time zone the start is meant, and changes it. The date and the time stay as they read. */
export function PageSectionTimezoneItem({
  start,
  timezoneOffset,
  timezoneOffsetApplied,
  onChange,
}: PageSectionTimezoneItemProps) {
  const [source, clock] =
    timezoneOffsetApplied && timezoneOffset !== undefined
      ? [KZ._('Server Time'), new Clock(timezoneOffset)]
      : [KZ._('Client Time'), deviceClock];
  const text = `${source} (${clock.zoneText(start)})`;
  return (
    <PageSectionEditableItem
      name={KZ.N_('Timezone')}
      value={text}
      disabled={timezoneOffset === undefined}
      control={<EditIcon />}
      onTap={() => onChange(!timezoneOffsetApplied)}
    >
      {text}
    </PageSectionEditableItem>
  );
}
