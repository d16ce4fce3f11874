import { steadyNow } from '@brinmoor/chain';
import type * as KZWEB2 from '../../api-v2';
import { TAP_PATIENCE } from '../../api-v2/server/renewLogin';
import { lookFor } from '../actions/lookFor';
import { watchLogin } from '../actions/outdatedCalls';
import { runLater } from '../libs/flux/runLater';
import { followStores } from '../libs/followStores';
import ApplicationStore from '../stores/ApplicationStore';
import { getConnectedServers } from '../stores/aggregators/Server';
import { whenLoggedInAnew } from './whenLoggedInAnew';

export { TAP_PATIENCE };

export const getCurrentPage = () => ApplicationStore.getCurrentPageInfo().pageId;

/**
 * To be called when the recorder has refused what was sent. Calls back with `true` if only the log-in was missing, and there is a
 * new one: then it may be sent once more.
 */
export type AfterRefusal = (onEnd: (isWorthRepeating: boolean) => void) => void;

/**
 * Calls back once a door can be opened, or a trigger switched, that the user has tapped: at once as a rule. A recorder that
 * was silent may be back by now, and is looked for.
 *
 * @param onEnd gets `false` where nothing may be sent, since it would arrive when nobody expects it any more
 */
export function whenInReach(
  server: KZWEB2.Server,
  onEnd: (isInReach: boolean, afterRefusal: AfterRefusal) => void,
): void {
  const page = getCurrentPage();
  const tappedAt = steadyNow();
  const getPatience = () => tappedAt + TAP_PATIENCE - steadyNow();
  // The timers below stand still while the device sleeps, and news may come before they end.
  const isOver = () =>
    getPatience() <= 0 ||
    ApplicationStore.isAppOffline() ||
    ApplicationStore.isAppPaused() ||
    getCurrentPage() !== page;
  const look = () => !isOver() && (getConnectedServers().includes(server) || undefined);
  const wait = (patience: number, onNews: (isInReach: boolean) => void) => {
    const known = look();
    if (known === undefined) waitForNews(look, patience, onNews);
    else onNews(known);
  };

  if (!isOver()) runLater(() => lookFor(server));
  wait(TAP_PATIENCE, (isInReach) => {
    const isSameLogin = watchLogin(server);
    onEnd(isInReach, (onRefusalEnd) =>
      whenLoggedInAnew(server, { isSameLogin, isOver, patience: getPatience() }, (isAnew) =>
        isAnew ? wait(getPatience(), onRefusalEnd) : onRefusalEnd(false),
      ),
    );
  });
}

function waitForNews(
  look: () => boolean | undefined,
  patience: number,
  onNews: (isInReach: boolean) => void,
): void {
  const end = (isInReach: boolean) => {
    clearTimeout(timer);
    unsubscribe();
    onNews(isInReach);
  };
  const timer = setTimeout(() => end(false), patience);
  const unsubscribe = followStores(() => {
    const news = look();
    if (news !== undefined) end(news);
  });
}
