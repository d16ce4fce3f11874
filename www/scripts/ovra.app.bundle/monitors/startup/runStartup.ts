import type * as KZWEB2 from '../../../api-v2';
import ServerActions from '../../actions/ServerActions';
import StartupActions from '../../actions/StartupActions';
import { followStores } from '../../libs/followStores';
import { Logger } from '../../libs/Logger';
import { PageTypes } from '../../libs/PageTypes';
import { loadPage } from '../../pages/loadPage';
import APIFetchStore from '../../stores/APIFetchStore';
import ApplicationStore from '../../stores/ApplicationStore';
import { isLoggedIn } from '../../stores/aggregators/Server';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import StartupStore from '../../stores/StartupStore';
import SystemAlertsStore from '../../stores/SystemAlertsStore';
import { APIFetchState } from '../../types/APIFetchState';
import { announceAlerts } from '../../utils/managers/announceAlerts';
import { chooseFirstPage, isSplashScreenShown, openFirstPage } from './StartPage';

const logger = Logger.getLogger('Startup');

/** Milliseconds after which nobody waits any longer for who is silent. Few starts should take that long. */
export const STARTUP_PATIENCE = 30_000;

/** Milliseconds for which a page that has something to show waits for a better one: another recorder may be watched live. */
export const PAGE_PATIENCE = 2000;

/**
 * Leads from the splash screen to the first page, as soon as any recorder has something to show there. Once all log-ins
 * have been tried, it tells of what has gone wrong. The returned function gives that up.
 */
export function runStartup(): () => void {
  logger.info('begin startup initialization');
  const startTime = performance.now();
  // The first page of most users: its scripts load while the web services answer.
  if (ServiceStore.getEnabledServices().length > 0) void loadPage(PageTypes.live);

  const leaveSplashScreen = () => {
    if (StartupStore.isComplete()) return;
    openFirstPage(); // first, since a change of page takes away the messages that follow
    StartupActions.completeStartup();
    const milliseconds = Math.round(performance.now() - startTime);
    logger.info(`startup initialization completed in ${milliseconds} milliseconds`);
  };
  const end = () => {
    leaveSplashScreen();
    StartupActions.endStartup();
    if (SystemAlertsStore.getConfigAlerts().length > 0) announceAlerts(KZ._('Encountered errors on startup'));
  };

  let patience: number | undefined;
  let pagePatience: number | undefined;
  const stopClocks = () => {
    clearTimeout(patience);
    clearTimeout(pagePatience);
    patience = pagePatience = undefined;
  };
  const stopFollowing = followStores(() => {
    if (StartupStore.isOver() || ApplicationStore.isAppPaused()) {
      stopClocks(); // in the background, nobody can answer
      return;
    }
    patience ??= window.setTimeout(end, STARTUP_PATIENCE);
    const page = chooseFirstPage();
    if (hasEverybodyAnswered()) end();
    else if (page === PageTypes.live || !isSplashScreenShown()) leaveSplashScreen();
    else if (page === PageTypes.servers || (page === PageTypes.searchSelection && isAnyoneLoggedIn()))
      pagePatience ??= window.setTimeout(leaveSplashScreen, PAGE_PATIENCE);
  });
  return () => {
    stopFollowing();
    stopClocks();
  };
}

/** What may be searched in the cloud is known from the run before, and so says nothing of the recorders. */
const isAnyoneLoggedIn = () => ServerStore.getEnabledServers().some(isLoggedIn);

/** Whether each web service in use has listed its recorders, and each of those has taken its log-in, or it is known why not. */
function hasEverybodyAnswered(): boolean {
  const done = new Set([...StartupStore.getCompletedServices(), ...StartupStore.getCompletedServers()]);
  // After a pause, one that was done gets another log-in.
  const isLoggingIn = (server: KZWEB2.Server) =>
    APIFetchStore.getAPIFetchState(server, ServerActions.performLogin) === APIFetchState.started;
  return (
    !APIFetchStore.isRefreshing() &&
    ServiceStore.getEnabledServices()
      .filter(({ slug }) => ServerStore.checkMinServerEnabled(slug))
      .every((service) => done.has(service)) &&
    ServerStore.getEnabledServers().every(
      (server) => isLoggedIn(server) || (done.has(server) && !isLoggingIn(server)),
    )
  );
}
