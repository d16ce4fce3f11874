import { setLoginRenewal, TAP_PATIENCE } from '../../../api-v2/server/renewLogin';
import { watchLogin } from '../../actions/outdatedCalls';
import ApplicationStore from '../../stores/ApplicationStore';
import { whenLoggedInAnew } from '../whenLoggedInAnew';

const isOver = () => ApplicationStore.isAppPaused() || ApplicationStore.isAppOffline();

// The client library waits for it, where a recorder has refused to move a camera.
setLoginRenewal((server) => {
  const limits = { isSameLogin: watchLogin(server), isOver, patience: TAP_PATIENCE };
  return new Promise((resolve) => whenLoggedInAnew(server, limits, resolve));
});
