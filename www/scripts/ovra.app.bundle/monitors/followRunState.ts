import { steadyNow } from '@brinmoor/chain';
import ApplicationActions from '../actions/ApplicationActions';
import { listenToPhone } from '../host/listenToPhone';
import { appFlux } from '../libs/appFlux';
import { PageTypes } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';
import { tourSuspension } from '../utils/managers/suspensions';

/** Milliseconds that a phone may take to say that the application is in front again, once its share sheet is closed. */
const RETURN_TIME = 1000;

/** Milliseconds. Whoever was away for longer has gone on from the share sheet, and finds other networks and ended log-ins. */
const LONGEST_SHARE = 10 * 60_000;

function pause(): void {
  ApplicationActions.setRunState(true);
  // Asked afterwards, since a pause leaves the search pages.
  if (ApplicationStore.getCurrentPageInfo().pageId === PageTypes.live) tourSuspension.suspend('paused');
}

function goOn(): void {
  ApplicationActions.setRunState(false);
  tourSuspension.release('paused');
}

/** Tells the application when the phone puts it aside and takes it up again, until the returned function is called. */
export function followRunState(): () => void {
  const listening = new AbortController();
  const { signal } = listening;
  /** Since when the phone has the application aside, by `steadyNow`. */
  let asideSince: number | undefined;
  let timer: number | undefined;

  const follow = () => {
    const wasPaused = ApplicationStore.isAppPaused();
    // The share sheet covers the application, but the user is still at it.
    const isPaused = asideSince !== undefined && (wasPaused || !ApplicationStore.isSharing());
    if (isPaused && !wasPaused) pause();
    if (!isPaused && wasPaused) goOn();
  };
  const onPause = () => {
    asideSince ??= steadyNow();
    follow();
  };
  const onResume = () => {
    const isLate = asideSince !== undefined && steadyNow() - asideSince > LONGEST_SHARE;
    if (isLate && !ApplicationStore.isAppPaused()) pause();
    asideSince = undefined;
    follow();
  };
  listenToPhone('pause', onPause, { signal });
  listenToPhone('resume', onResume, { signal });
  const unlisten = appFlux.listenTo(ApplicationActions.setSharingState, () => {
    clearTimeout(timer);
    timer = window.setTimeout(follow, RETURN_TIME);
  });

  // Not when it is about to be left, since that may be broken off.
  const onLeave = () => {
    asideSince ??= steadyNow();
    ApplicationActions.setRunState(true);
  };
  window.addEventListener('pagehide', onLeave, { signal });
  // A browser may keep the page that was left, and show it again as it was.
  window.addEventListener('pageshow', ({ persisted }) => persisted && onResume(), { signal });
  return () => {
    listening.abort();
    unlisten();
    clearTimeout(timer);
    tourSuspension.release('paused');
  };
}
