import PanelActions from '../../../actions/PanelActions';
import { Icons } from '../../../common/icons/Icons';
import { useStores } from '../../../libs/useStores';
import { PanelGroupTypes } from '../../../libs/video/PanelGroupTypes';
import SearchStore from '../../../stores/SearchStore';
import { playFrom, playNext, playOn, playPrevious } from '../../../utils/search/playFrom';
import type { JumpTimer } from './JumpTimer';
import { PlaybackControl } from './PlaybackControl';
import styles from './PlaybackControls.module.css';

const { search } = PanelGroupTypes;

/** By which two of the buttons move the time, in milliseconds. */
const STEP = 10_000;

type PlaybackControlsProps = Pick<JumpTimer, 'startTimer' | 'clearTimer'> & {
  /** 0 stands still. */
  speed: number;
  fullscreen: boolean;
};

/** The buttons by which a search is played. They read its time when they are tapped, so it can run without drawing them. */
export function PlaybackControls({ speed, fullscreen, startTimer, clearTimer }: PlaybackControlsProps) {
  const { isLooking, isOutOfReach } = useStores(() => ({
    isLooking: !SearchStore.isReady(),
    isOutOfReach: SearchStore.getShownFinding() === 'inColdStorage',
  }));
  if (fullscreen) return null;

  const on = (act: (time: Date) => void) => () => {
    clearTimer();
    const time = SearchStore.getShownTime();
    if (time) act(time);
  };
  const stepBy = (milliseconds: number) =>
    on((time) => {
      startTimer();
      const wanted = time.getTime() + milliseconds;
      if (milliseconds > 0) playFrom(new Date(Math.min(wanted, getLatestTime())), 'later');
      else playFrom(new Date(wanted));
    });
  const renderControl = (icon: string, label: string, onTap: () => void) => (
    <PlaybackControl icon={icon} label={label} disabled={isLooking} onTap={onTap} />
  );
  return (
    <div className={styles.row}>
      {renderControl(Icons.skipPrevious, KZ._('Previous recording'), on(playPrevious))}
      {renderControl(Icons.replay_10, KZ._('Back ten seconds'), stepBy(-STEP))}
      <PlaybackControl
        active
        icon={speed > 0 ? Icons.pause : Icons.play}
        label={speed > 0 ? KZ._('Pause') : KZ._('Play')}
        disabled={isLooking || isOutOfReach}
        onTap={speed > 0 ? pause : on(playOn)}
      />
      {renderControl(Icons.forward_10, KZ._('Forward ten seconds'), stepBy(STEP))}
      {renderControl(Icons.skipNext, KZ._('Next recording'), on(playNext))}
    </div>
  );
}

/** Nothing later can have been recorded. The recorder's clock may be ahead of this one. */
const getLatestTime = (): number =>
  Math.max(Date.now(), SearchStore.getMetadata()?.coverage.span.end.getTime() ?? 0);

const pause = () => PanelActions.setPlaybackSpeed(search, 0);
