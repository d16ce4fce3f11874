import { Moment } from '@brinmoor/recordings';
import { useMemo, useState } from 'react';
import { Button } from '../common/buttons/Button';
import { DateTimePickerDialog } from '../common/components/dateTimePicker/DateTimePickerDialog';
import { Icon } from '../common/icons/Icon';
import { Icons } from '../common/icons/Icons';
import { MIN_SEARCH_DATE } from '../libs/search/SearchUtils';
import { useStores } from '../libs/useStores';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import ClockStore from '../stores/ClockStore';
import PanelStore from '../stores/PanelStore';
import SearchStore from '../stores/SearchStore';
import { playFrom } from '../utils/search/playFrom';
import { momentText } from './momentText';
import styles from './SearchDatePicker.module.css';

/** Shows the time of the recording, and lets the user pick another one. */
export function SearchDatePicker() {
  /** Where the open picker began, however far playback has come since. */
  const [pickedFrom, setPickedFrom] = useState<Moment>();
  const [hasFocus, setFocus] = useState(false);
  const isPlaying = useStores(() => PanelStore.getPlaybackSpeed(PanelGroupTypes.search) > 0);
  // A screen reader says the new name of what has the focus, and nobody wants to hear a clock that runs.
  const isNameKept = hasFocus && isPlaying;
  const keptName = useMemo(() => (isNameKept ? readShownMoment() : undefined), [isNameKept]);

  const onTap = () =>
    setPickedFrom(new Moment(SearchStore.getShownTime() ?? new Date(), SearchStore.getClock()));
  return (
    <>
      <Button
        className={styles.date}
        label={keptName}
        onTap={onTap}
        onFocus={() => setFocus(true)}
        onBlur={() => setFocus(false)}
      >
        <ShownMoment />
        <Icon icon={Icons.edit} className={styles.icon} />
      </Button>
      {pickedFrom && (
        <DateTimePickerDialog
          moment={pickedFrom}
          minDateTime={MIN_SEARCH_DATE}
          maxDateTime={ClockStore.getLatest(SearchStore.getItems()[0]?.serverKey)}
          onChange={({ instant }) => playFrom(instant)}
          onDismiss={() => setPickedFrom(undefined)}
        />
      )}
    </>
  );
}

/** While a recording is played, nothing else is drawn anew each second. */
const ShownMoment = () => useStores(readShownMoment);

function readShownMoment(): string | undefined {
  const time = SearchStore.getShownTime();
  return time ? momentText(time, SearchStore.getClock()) : undefined;
}
