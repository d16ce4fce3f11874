import { noop } from 'es-toolkit';
import type * as KZWEB2 from '../../../../api-v2';
import ApplicationActions from '../../../actions/ApplicationActions';
import ServerActions from '../../../actions/ServerActions';
import { appFlux } from '../../../libs/appFlux';
import { lacksCredentials } from '../../../libs/connection/OvraUtils';
import { credentials } from '../../../libs/device/credentials';
import { formatString } from '../../../libs/UiUtils';
import { isLoggedIn } from '../../../stores/aggregators/Server';
import { stateContainer } from '../../../stores/container';
import { changeWebService } from '../../../stores/container/service';
import ServerStore from '../../../stores/ServerStore';
import ServiceStore from '../../../stores/ServiceStore';
import { MessageDialogTypes } from '../../../types/MessageDialog';
import { ServerLoginTypes } from '../../../types/ServerLoginTypes';
import { getServerKey } from '../../../types/StoreUtils';
import { CONTAINER_KEY } from '../../../utils/storage/container';

type Login = { username: string; password: string };

/** The web services whose user has been asked in this run. */
const asked = new WeakSet<KZWEB2.Service>();

let stopWaiting: () => void = noop;

/**
 * Once a recorder has accepted the log-in that the user has just typed, asks whether it is for the others as well, where they have none,
 * or one for all that is wrong. Otherwise it would have to be typed for each of them.
 */
export function offerLoginOnceAccepted(key: string): void {
  stopWaiting();
  stopWaiting = appFlux.listenTo(ServerActions.performLoginSuccess, ({ server }) => {
    if (getServerKey(server) !== key) return;
    stopWaiting();
    offerLogin(server);
  });
}

function offerLogin(server: KZWEB2.Server): void {
  const { service } = server;
  const { loginType, username, password } = ServerStore.getUserData(server) ?? {};
  if (loginType !== ServerLoginTypes.explicit || !username || !password || asked.has(service)) return;
  const login = { username, password };
  if (findOthersInNeed(server, login).length === 0) return;
  asked.add(service);
  ApplicationActions.showMessageDialog.defer({
    type: MessageDialogTypes.YES_NO,
    message: formatString(KZ._('Use this login for the other servers of {0} as well?'), [service.name]),
    onOK: () => void shareLogin(server, login),
    outlivesPage: true,
  });
}

/** The log-in for all recorders counts as wrong where nobody is logged in with it. */
function findOthersInNeed(server: KZWEB2.Server, login: Login): readonly KZWEB2.Server[] {
  const settings = ServiceStore.getUserData(server.service);
  const others = ServerStore.getServersForService(server.service).filter((other) => other !== server);
  const hasDefault = (other: KZWEB2.Server) => {
    const { username, password } = ServerStore.getUserData(other) ?? {};
    return username === settings?.defaultUsername && password === settings?.defaultPassword;
  };
  const isDefaultWrong =
    (settings?.defaultUsername !== login.username || settings.defaultPassword !== login.password) &&
    !others.some((other) => hasDefault(other) && isLoggedIn(other));
  return others.filter((other) => {
    const stored = ServerStore.getUserData(other);
    if (stored?.loginType !== ServerLoginTypes.explicit) return false;
    return lacksCredentials(stored) || (isDefaultWrong && hasDefault(other));
  });
}

async function shareLogin(server: KZWEB2.Server, login: Login): Promise<void> {
  // The password first: the vault takes its time, and the application may end at any moment.
  if (credentials.keep(CONTAINER_KEY, login.password)) await credentials.settled();
  const others = findOthersInNeed(server, login);
  stateContainer.dispatch(
    changeWebService(server.service.slug, ({ serverDefaults, ...service }) => ({
      ...service,
      serverDefaults: { ...serverDefaults, ...login, useCredentials: true },
    })),
  );
  // After the change, so that they go on following the log-in for all.
  for (const other of others)
    ServerActions.updateServerSettings.defer({
      server: other,
      loginType: ServerLoginTypes.explicit,
      ...login,
    });
}
