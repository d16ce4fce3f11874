import { flushSync } from 'react-dom';
import type * as KZWEB2 from '../../../../api-v2';
import ServerActions from '../../../actions/ServerActions';
import { credentials } from '../../../libs/device/credentials';
import { stateContainer } from '../../../stores/container';
import { setWebServiceAuth } from '../../../stores/container/service';
import ServerStore from '../../../stores/ServerStore';
import ServiceStore from '../../../stores/ServiceStore';
import { isOtherUser } from '../../../stores/server/users';
import { ServerLoginTypes } from '../../../types/ServerLoginTypes';
import { isServicePlaceholder } from '../../../types/ServicePlaceholder';
import { getServerKey } from '../../../types/StoreUtils';
import { CONTAINER_KEY } from '../../../utils/storage/container';
import { warnIfUnsaved } from '../warnIfUnsaved';
import type { LoginEditData } from './LoginEditData';

/** Saves how to log in to a recorder, or to a web service itself, and connects with it. */
export async function saveLogin(server: KZWEB2.Server, typed: LoginEditData): Promise<void> {
  const data = { ...typed, username: typed.username.trim() }; // a blank may have been pasted with it
  const isForService = isServicePlaceholder(server);
  // An empty one leaves the saved password as it is.
  const password = data.passthrough || data.password.trim() === '' ? '' : data.password;
  // The password first: the vault takes its time, and the application may end at any moment.
  const owner = isForService ? CONTAINER_KEY : ServerStore.storageKey;
  const id = password && credentials.keep(owner, password);
  if (id) await credentials.settled();
  if (isForService) saveServiceLogin(server.service, { ...data, password });
  else saveServerLogin(getServerKey(server), { ...data, password });
  if (id) void warnIfUnsaved(id);
}

function saveServiceLogin(service: KZWEB2.Service, { username, password }: LoginEditData): void {
  const known = ServiceStore.getUserData(service)?.authUsername ?? '';
  stateContainer.dispatch(setWebServiceAuth(service.slug, true, username || known, password));
}

function saveServerLogin(key: string, { passthrough, username, password }: LoginEditData): void {
  const server = ServerStore.getServerByKey(key);
  if (!server) return; // deleted meanwhile
  const loginType = passthrough ? ServerLoginTypes.none : ServerLoginTypes.explicit;
  if (isOtherUser(server, { loginType, username })) ServerActions.changeUser([key]);
  // Drawn at once, so that the old session ends before the new log-in. All in one turn: a reload must not find the
  // recorder switched off.
  flushSync(() => ServerActions.disconnectServer(server));
  ServerActions.updateServerSettings({ server, loginType, username, password });
  ServerActions.enableServer(server);
}
