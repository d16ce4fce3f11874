/*
 * Lays out the buttons and the timeline of a search, and keeps its playback steered. One
 * `JumpTimer` is shared by all of them: the monitor jumps over gaps through it, while the buttons
 * and the timeline hold such jumps back or allow them again. The monitor sits outside the drawer,
 * so playback is steered even while the drawer is hidden.
 */
import { useEffect, useState } from 'react';
import { useTabletScreen } from '../../../common/components/page/screenSizes';
import { Transition } from '../../../common/components/Transition';
import type { Metadata } from '../../../libs/search/Metadata';
import { UxConstants } from '../../../libs/UxConstants';
import { useStores } from '../../../libs/useStores';
import { PanelGroupTypes } from '../../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../../stores/ApplicationStore';
import PanelStore from '../../../stores/PanelStore';
import SearchStore from '../../../stores/SearchStore';
import UiStateStore from '../../../stores/UiStateStore';
import { ScrollableTimeLine } from '../../../timeline/ScrollableTimeLine';
import { followPlayback } from './followPlayback';
import { JumpTimer } from './JumpTimer';
import { MetadataMonitor } from './MetadataMonitor';
import { PlaybackControls } from './PlaybackControls';
import styles from './SearchControls.module.css';

type SearchControlsProps = {
  /** What the search has found; nothing while it runs. */
  metadata: Metadata | null;
};

/** Plays a search: by what was recorded, and by the buttons and the timeline. On a turned phone these lie over the video. */
export function SearchControls({ metadata }: SearchControlsProps) {
  const { isShown, isLandscape, speed, fullscreen } = useStores(() => ({
    isShown: SearchStore.getMetadataDisplay(),
    isLandscape: ApplicationStore.isLandscape(),
    speed: PanelStore.getPlaybackSpeed(PanelGroupTypes.search),
    fullscreen: UiStateStore.getFullScreen(),
  }));
  // Made once and kept between renders. Its functions are bound fields, so they can be taken out
  // singly, and they stay the same: a new `createTimer` would make the monitor begin its effect
  // again.
  const [{ createTimer, startTimer, clearTimer }] = useState(() => new JumpTimer());
  // Hands over `clearTimer` as the cleanup, so no timer outlives the controls.
  useEffect(() => clearTimer, [clearTimer]);
  useEffect(followPlayback, []);

  const isOverVideo = !useTabletScreen() && isLandscape;
  // The ref function is defined outside the component, so React doesn't attach it anew with each
  // render, only when the phone is turned.
  return (
    <div
      ref={isOverVideo ? tellCoveredHeight : undefined}
      className={styles.controls}
      data-over-video={isOverVideo || undefined}
    >
      <Transition leaveTime={UxConstants.animation.quick} className={styles.drawer}>
        {metadata && isShown ? (
          <div className={styles.content}>
            <PlaybackControls
              speed={speed}
              fullscreen={fullscreen}
              startTimer={startTimer}
              clearTimer={clearTimer}
            />
            <ScrollableTimeLine metadata={metadata} clearTimer={clearTimer} />
          </div>
        ) : undefined}
      </Transition>
      {metadata && <MetadataMonitor createTimer={createTimer} />}
    </div>
  );
}

/** What is tapped on the video stays above the controls: the page's styles know how much of it they cover. */
function tellCoveredHeight(controls: HTMLElement | null) {
  if (!controls) return;
  const page = controls.parentElement;
  // Measures again whenever the height changes, as when the drawer opens or closes.
  const sizes = new ResizeObserver(() => {
    page?.style.setProperty('--covered-height', `${controls.offsetHeight}px`);
  });
  sizes.observe(controls);
  // Runs when the controls leave the video or the page. Without it the page would keep room for
  // controls that no longer cover anything.
  return () => {
    sizes.disconnect();
    page?.style.removeProperty('--covered-height');
  };
}
