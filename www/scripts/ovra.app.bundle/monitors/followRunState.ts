import ApplicationActions from '../actions/ApplicationActions';
import { PageTypes } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';
import { tourSuspension } from '../utils/managers/suspensions';

function onPause(): void {
  if (ApplicationStore.isSharing()) return; // the share sheet covers the application, but the user is still at it
  ApplicationActions.setRunState(true);
  // Asked afterwards, since a pause leaves the search pages.
  if (ApplicationStore.getCurrentPageInfo().pageId === PageTypes.live) tourSuspension.suspend('paused');
}

function onResume(): void {
  if (ApplicationStore.isSharing()) return;
  ApplicationActions.setRunState(false);
  tourSuspension.release('paused');
}

function onUnload(): void {
  ApplicationActions.setRunState(true);
}

/** Tells the application when the phone puts it aside and takes it up again, until the returned function is called. */
export function followRunState(): () => void {
  const listening = new AbortController();
  const { signal } = listening;
  document.addEventListener('pause', onPause, { signal });
  document.addEventListener('resume', onResume, { signal });
  window.addEventListener('beforeunload', onUnload, { signal });
  // A browser may keep the page that was left, and show it again as it was.
  window.addEventListener('pageshow', ({ persisted }) => persisted && onResume(), { signal });
  return () => {
    listening.abort();
    tourSuspension.release('paused');
  };
}
