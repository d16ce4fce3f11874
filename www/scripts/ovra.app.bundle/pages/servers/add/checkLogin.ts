import * as KZWEB2 from '../../../../api-v2';
import { populateMissingPermissions } from '../../../libs/connection/OvraUtils';
import { Permissions } from '../../../types/Permissions';
import { ServerPermissions } from '../../../types/ServerPermissions';
import { type AddServerData, hasCredentials } from './AddServerData';

/** What the recorders that were found allow, as far as can be told now. */
export function getFoundPermissions({ serverList }: AddServerData): Permissions {
  const all = new Permissions();
  for (const server of serverList ?? []) {
    populateMissingPermissions(server);
    all.mergePermissions(ServerPermissions.fromServer(server));
  }
  return all;
}

/**
 * Tries the typed log-in where there is a single recorder to try it on. Gives what the user will be allowed, or
 * nothing when the log-in has failed.
 */
export async function checkLogin(data: AddServerData): Promise<Permissions | undefined> {
  const { serverList, authType, passthrough, username, password } = data;
  const server = serverList?.length === 1 ? serverList[0] : undefined;
  const isForServer = !passthrough && hasCredentials(data) && authType !== KZWEB2.serviceAuthTypes.qdm;
  if (!server || !isForServer) return getFoundPermissions(data);

  const { success } = await new Promise<KZWEB2.ResponseStatus>((resolve) =>
    server.login(resolve, username, password),
  );
  if (!success) return undefined;
  const permissions = getFoundPermissions(data);
  server.logout(); // the web service logs in by itself once it is added
  return permissions;
}
