import { Moment } from '@brinmoor/recordings';
import { useState } from 'react';
import { Button } from '../common/buttons/Button';
import { DateTimePickerDialog } from '../common/components/dateTimePicker/DateTimePickerDialog';
import { Icon } from '../common/icons/Icon';
import { Icons } from '../common/icons/Icons';
import { MIN_SEARCH_DATE } from '../libs/search/SearchUtils';
import { useStores } from '../libs/useStores';
import SearchStore from '../stores/SearchStore';
import { leaveFocus } from '../utils/search/leaveFocus';
import { playFrom } from '../utils/search/playFrom';
import { momentText } from './momentText';
import styles from './SearchDatePicker.module.css';

/** Shows the time of the recording, and lets the user pick another one. */
export function SearchDatePicker() {
  /** Where the open picker began, however far playback has come since. */
  const [pickedFrom, setPickedFrom] = useState<Moment>();

  const onTap = () => {
    leaveFocus();
    setPickedFrom(new Moment(SearchStore.getShownTime() ?? new Date(), SearchStore.getClock()));
  };
  return (
    <>
      <Button className={styles.date} onTap={onTap}>
        <ShownMoment />
        <Icon icon={Icons.edit} className={styles.icon} />
      </Button>
      {pickedFrom && (
        <DateTimePickerDialog
          moment={pickedFrom}
          minDateTime={MIN_SEARCH_DATE}
          maxDateTime={new Date()}
          onChange={({ instant }) => playFrom(instant)}
          onDismiss={() => setPickedFrom(undefined)}
        />
      )}
    </>
  );
}

/** While a recording is played, nothing else is drawn anew each second. */
function ShownMoment() {
  return useStores(() => {
    const time = SearchStore.getShownTime();
    return time && momentText(time, SearchStore.getClock());
  });
}
