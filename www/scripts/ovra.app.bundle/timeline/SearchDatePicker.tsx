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
  const gmtOffset = useStores(() => SearchStore.getSearchGmtOffset());
  const [isPicking, setIsPicking] = useState(false);
  /** Where the picker opens each time, however far playback has come since. */
  const [firstShown] = useState(() => SearchStore.getShownTime() ?? new Date());

  const onTap = () => {
    leaveFocus();
    setIsPicking(true);
  };
  return (
    <>
      <Button className={styles.date} onTap={onTap}>
        <ShownMoment gmtOffset={gmtOffset} />
        <Icon icon={Icons.edit} className={styles.icon} />
      </Button>
      {isPicking && (
        <DateTimePickerDialog
          datetime={clientDateToGmtOffsetDate(firstShown, gmtOffset)}
          minDateTime={clientDateToGmtOffsetDate(MIN_SEARCH_DATE, gmtOffset)}
          maxDateTime={clientDateToGmtOffsetDate(new Date(), gmtOffset)}
          onChange={(picked) => playFrom(gmtOffsetDateToClientDate(picked, gmtOffset))}
          onDismiss={() => setIsPicking(false)}
        />
      )}
    </>
  );
}

/** While a recording is played, nothing else is drawn anew each second. */
function ShownMoment({ gmtOffset }: { gmtOffset?: number }) {
  return useStores(() => {
    const time = SearchStore.getShownTime();
    return time && momentText(time, gmtOffset);
  });
}
