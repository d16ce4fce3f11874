import type * as KZWEB2 from '../../api-v2';
import { lookFor } from '../actions/presence';
import { runLater } from '../libs/flux/runLater';
import { followStores } from '../libs/followStores';
import APIFetchStore from '../stores/APIFetchStore';
import ApplicationStore from '../stores/ApplicationStore';
import { getConnectedServers } from '../stores/aggregators/Server';

/** Milliseconds after which nobody expects any more that what they have tapped still happens. */
export const TAP_PATIENCE = 10_000;

export const getCurrentPage = () => ApplicationStore.getCurrentPageInfo().pageId;

/**
 * Calls back once a door can be opened, or a trigger switched, that the user has tapped: at once as a rule. A recorder that
 * was silent may be back by now, and is looked for.
 *
 * @param onEnd gets `false` where nothing may be sent, since it would arrive when nobody expects it any more
 */
export function whenInReach(server: KZWEB2.Server, onEnd: (isInReach: boolean) => void): void {
  const page = getCurrentPage();
  const look = (): boolean | undefined => {
    if (ApplicationStore.isAppOffline() || ApplicationStore.isAppPaused() || getCurrentPage() !== page)
      return false;
    return getConnectedServers().includes(server) || undefined;
  };
  const known = look();
  if (known !== false) runLater(() => lookFor(server));
  if (known !== undefined) {
    onEnd(known);
    return;
  }

  const end = (isInReach: boolean) => {
    clearTimeout(timer);
    unsubscribe();
    onEnd(isInReach);
  };
  const timer = setTimeout(() => end(false), TAP_PATIENCE);
  const unsubscribe = followStores([APIFetchStore, ApplicationStore], () => {
    const news = look();
    if (news !== undefined) end(news);
  });
}
