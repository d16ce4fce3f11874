import PanelActions from '../../../actions/PanelActions';
import { Icons } from '../../../common/icons/Icons';
import type { Metadata, MetadataEvent } from '../../../libs/search/Metadata';
import { PanelGroupTypes } from '../../../libs/video/PanelGroupTypes';
import SearchStore from '../../../stores/SearchStore';
import { playPickedTime } from '../../../timeline/playPickedTime';
import { goToTime, playEvent } from '../../../utils/search/goToTime';
import type { JumpTimer } from './JumpTimer';
import { PlaybackControl } from './PlaybackControl';
import styles from './PlaybackControls.module.css';

const { search } = PanelGroupTypes;

/** By which two of the buttons move the time, in milliseconds. */
const STEP = 10_000;

type PlaybackControlsProps = Pick<JumpTimer, 'startTimer' | 'clearTimer'> & {
  metadata: Metadata;
  /** 0 stands still. */
  speed: number;
  /** Whether nothing of what was found can be played. */
  locked?: boolean;
  fullscreen: boolean;
};

/** The buttons by which a search is played. They read its time when they are tapped, so it can run without drawing them. */
export function PlaybackControls({
  metadata,
  speed,
  locked,
  fullscreen,
  startTimer,
  clearTimer,
}: PlaybackControlsProps) {
  if (fullscreen) return null;

  const on = (act: (time: Date) => void) => () => {
    clearTimer();
    const time = SearchStore.getShownTime();
    if (time) act(time);
  };
  const stepBy = (milliseconds: number) =>
    on((time) => {
      startTimer();
      goToTime(new Date(time.getTime() + milliseconds), 1);
    });
  const playOrPause = (time: Date) => {
    if (speed > 0) pause();
    else if (!SearchStore.isSearched(time) || metadata.hasEventForTime(time)) playPickedTime(time);
    else playFrom(metadata.earliestEventAfter(time));
  };
  return (
    <div className={styles.row}>
      <PlaybackControl
        icon={Icons.skipPrevious}
        label={KZ._('Previous recording')}
        disabled={locked}
        onTap={on((time) => playFrom(metadata.earliestEventBefore(time)))}
      />
      <PlaybackControl
        icon={Icons.replay_10}
        label={KZ._('Back ten seconds')}
        disabled={locked}
        onTap={stepBy(-STEP)}
      />
      <PlaybackControl
        active
        icon={speed > 0 ? Icons.pause : Icons.play}
        label={speed > 0 ? KZ._('Pause') : KZ._('Play')}
        disabled={locked}
        onTap={on(playOrPause)}
      />
      <PlaybackControl
        icon={Icons.forward_10}
        label={KZ._('Forward ten seconds')}
        disabled={locked}
        onTap={stepBy(STEP)}
      />
      <PlaybackControl
        icon={Icons.skipNext}
        label={KZ._('Next recording')}
        disabled={locked}
        onTap={on((time) => playFrom(metadata.earliestEventAfter(time)))}
      />
    </div>
  );
}

const pause = () => PanelActions.setPlaybackSpeed(search, 0);

/** Stands still where there is nothing more. */
function playFrom(event: MetadataEvent | undefined): void {
  if (event) playEvent(event);
  else pause();
}
