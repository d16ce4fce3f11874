import ApplicationActions from '../../actions/ApplicationActions';
import ServerActions from '../../actions/ServerActions';
import { isUntouched } from '../../libs/device/isUntouched';
import { followStores } from '../../libs/followStores';
import { type PageType, PageTypes } from '../../libs/PageTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { findStartPage } from '../../stores/aggregators/findStartPage';
import { getConnectedServers, getServerStatus } from '../../stores/aggregators/Server';
import { getServiceStatus } from '../../stores/aggregators/Service';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { ConnectionTypes } from '../../types/ConnectionTypes';
import { ServiceConnectionState } from '../../types/ServiceConnectionState';

/** The pages that a start may move on to, the best one last. */
const RANKING: readonly PageType[] = [PageTypes.servers, PageTypes.searchSelection, PageTypes.live];

/** Whether a start leads from one page to the other by itself. */
export const leadsOn = (from: PageType, to: PageType): boolean =>
  from === PageTypes.eula || from === PageTypes.splashScreen || RANKING.indexOf(to) > RANKING.indexOf(from);

/**
 * Without a log-in, as after a backup without credentials or the built-in defaults, only the servers page has anything
 * to show.
 */
export const chooseFirstPage = (): PageType => (isWaitingForLogin() ? PageTypes.servers : findStartPage());

/** As long as any recorder is in use, those that are switched off don't count: it may only be slow. */
function isWaitingForLogin(): boolean {
  if (getConnectedServers().length > 0) return false;
  const isAnyInUse = ServerStore.getEnabledKeys().length > 0;
  const servers = isAnyInUse ? ServerStore.getEnabledServers() : ServerStore.getServers();
  return (
    servers.some((server) => getServerStatus(server) === ConnectionTypes.loginRequired) ||
    ServiceStore.getServices().some(
      (service) => getServiceStatus(service) === ServiceConnectionState.requiresAuth,
    )
  );
}

/** Whoever has left it knows where they want to be. */
export const isSplashScreenShown = (): boolean =>
  ApplicationStore.getCurrentPageInfo().pageId === PageTypes.splashScreen;

/** What the start has opened last. As long as it is shown, nobody has gone elsewhere. */
let opened: PageType | undefined;

function open(page: PageType): void {
  opened = page;
  if (page === PageTypes.servers) ServerActions.setIsMenuButton(true); // there is no page to go back to
  ApplicationActions.changePage(page);
}

/** Opens the page that is best now, unless the user has gone elsewhere. */
export function openFirstPage(): void {
  if (isSplashScreenShown()) open(chooseFirstPage());
}

/**
 * Goes on to a better page after a start that had little to show, as when the recorders come up later than this device after
 * a power cut. The first touch, or another page, ends that, as does the returned function.
 */
export const followStartPage = (): (() => void) =>
  followStores(() => {
    const { pageId } = ApplicationStore.getCurrentPageInfo();
    // Most starts are here at their end, and choose no more.
    if (pageId !== opened || !leadsOn(pageId, PageTypes.live) || !isUntouched()) return;
    const better = chooseFirstPage();
    if (leadsOn(pageId, better)) open(better);
  });
