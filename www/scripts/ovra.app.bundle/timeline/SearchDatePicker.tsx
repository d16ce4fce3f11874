import type { Clock } from '@brinmoor/recordings';
import { useState } from 'react';
import { Button } from '../common/buttons/Button';
import { DateTimePickerDialog } from '../common/components/dateTimePicker/DateTimePickerDialog';
import { Icon } from '../common/icons/Icon';
import { Icons } from '../common/icons/Icons';
import {
  clientDateToGmtOffsetDate,
  gmtOffsetDateToClientDate,
  MIN_SEARCH_DATE,
} from '../libs/search/SearchUtils';
import { useStores } from '../libs/useStores';
import SearchStore from '../stores/SearchStore';
import { leaveFocus } from '../utils/search/leaveFocus';
import { playFrom } from '../utils/search/playFrom';
import { momentText } from './momentText';
import styles from './SearchDatePicker.module.css';

/** Shows the time of the recording, and lets the user pick another one. */
export function SearchDatePicker() {
  const clock = useStores(SearchStore.getClock);
  /** Where the open picker began, however far playback has come since. */
  const [pickedFrom, setPickedFrom] = useState<Date>();

  const onTap = () => {
    leaveFocus();
    setPickedFrom(SearchStore.getShownTime() ?? new Date());
  };
  return (
    <>
      <Button className={styles.date} onTap={onTap}>
        <ShownMoment clock={clock} />
        <Icon icon={Icons.edit} className={styles.icon} />
      </Button>
      {pickedFrom && (
        <DateTimePickerDialog
          datetime={clientDateToGmtOffsetDate(pickedFrom, clock.offset)}
          minDateTime={clientDateToGmtOffsetDate(MIN_SEARCH_DATE, clock.offset)}
          maxDateTime={clientDateToGmtOffsetDate(new Date(), clock.offset)}
          onChange={(picked) => playFrom(gmtOffsetDateToClientDate(picked, clock.offset))}
          onDismiss={() => setPickedFrom(undefined)}
        />
      )}
    </>
  );
}

/** While a recording is played, nothing else is drawn anew each second. */
function ShownMoment({ clock }: { clock: Clock }) {
  return useStores(() => {
    const time = SearchStore.getShownTime();
    return time && momentText(time, clock);
  });
}
