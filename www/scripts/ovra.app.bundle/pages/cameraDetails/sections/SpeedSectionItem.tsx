import { debounce } from 'es-toolkit';
import { useEffect, useState } from 'react';
import { PageSectionSliderItem } from '../../../common/pageSections/PageSectionSliderItem';
import { runLater } from '../../../libs/flux/runLater';
import { followStores } from '../../../libs/followStores';
import { formatString } from '../../../libs/UiUtils';
import ApplicationStore from '../../../stores/ApplicationStore';

/** Milliseconds for which the handle rests before the camera hears of its speed. */
const REST = 300;

const DEFAULT_SPEED = 50;

type SpeedSectionItemProps = {
  name: string;
  /** What was set earlier. It counts when the row appears, so each camera has a row of its own. */
  storedSpeed?: number;
  /** Called once the handle has come to rest, since each call is a request. */
  onChange: (speed: number) => void;
};

/** How fast the user wants a camera to move. */
export function SpeedSectionItem({ name, storedSpeed = DEFAULT_SPEED, onChange }: SpeedSectionItemProps) {
  const [speed, setSpeed] = useState(storedSpeed);
  const [atRest] = useState(() => debounce((save: () => void) => save(), REST));

  useEffect(() => {
    const unfollow = followStores(() => ApplicationStore.isAppPaused() && atRest.flush());
    return () => {
      unfollow();
      runLater(atRest.flush); // a row may go within a dispatch
    };
  }, [atRest]);

  return (
    <PageSectionSliderItem
      name={name}
      value={speed}
      min={1}
      max={100}
      formatLabel={(value) => formatString(KZ._('{0}%'), [value])}
      onChange={(next) => {
        setSpeed(next);
        atRest(() => onChange(next));
      }}
      onClose={atRest.flush}
    />
  );
}
