import * as KZWEB2 from '../../../../api-v2';
import { type AddServerData, hasCredentials } from './AddServerData';

/** Tries the typed log-in where there is a single recorder to try it on. Gives false when it has failed. */
export async function checkLogin(data: AddServerData): Promise<boolean> {
  const { serverList, authType, passthrough, username, password } = data;
  const server = serverList?.length === 1 ? serverList[0] : undefined;
  const isForServer = !passthrough && hasCredentials(data) && authType !== KZWEB2.serviceAuthTypes.qdm;
  if (!server || !isForServer) return true;

  const { success } = await new Promise<KZWEB2.ResponseStatus>((resolve) =>
    server.login(resolve, username, password),
  );
  if (success) server.logout(); // the web service logs in by itself once it is added
  return success;
}
