import ApplicationActions from '../actions/ApplicationActions';
import { listenToPhone } from '../host/listenToPhone';
import { appFlux } from '../libs/appFlux';
import { PageTypes } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';
import { tourSuspension } from '../utils/managers/suspensions';

/** Milliseconds that a phone may take to say that the application is in front again, once its share sheet is closed. */
const RETURN_TIME = 1000;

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
  /** What the phone has said last. */
  let isAside = false;
  let timer: number | undefined;

  const follow = () => {
    const wasPaused = ApplicationStore.isAppPaused();
    // The share sheet covers the application, but the user is still at it.
    const isPaused = isAside && (wasPaused || !ApplicationStore.isSharing());
    if (isPaused && !wasPaused) pause();
    if (!isPaused && wasPaused) goOn();
  };
  const onPause = () => {
    isAside = true;
    follow();
  };
  const onResume = () => {
    isAside = false;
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
    isAside = true;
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
