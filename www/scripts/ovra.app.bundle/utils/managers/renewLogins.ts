/*
 * Lets a camera move that a recorder has refused go on after a new log-in. The client library gets
 * a promise that whenLoggedInAnew settles through its callback, and each successful log-in resumes
 * the moves of its server.
 */
import { setLoginRenewal, TAP_PATIENCE } from '../../../api-v2/server/renewLogin';
import { watchLogin } from '../../actions/outdatedCalls';
import { resumeMoves } from '../../actions/ptzMoves';
import ServerActions from '../../actions/ServerActions';
import { appFlux } from '../../libs/appFlux';
import ApplicationStore from '../../stores/ApplicationStore';
import { whenLoggedInAnew } from '../whenLoggedInAnew';

const isOver = () => ApplicationStore.isAppPaused() || ApplicationStore.isAppOffline();

appFlux.listenTo(ServerActions.performLoginSuccess, ({ server }) => resumeMoves(server));

// The client library waits for it, where a recorder has refused to move a camera.
setLoginRenewal((server) => {
  // watchLogin runs before the wait begins, so isSameLogin compares with the log-in at that
  // moment.
  const limits = { isSameLogin: watchLogin(server), isOver, patience: TAP_PATIENCE };
  return new Promise((resolve) => whenLoggedInAnew(server, limits, resolve));
});
