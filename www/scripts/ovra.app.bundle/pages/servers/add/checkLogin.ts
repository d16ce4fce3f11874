import * as KZWEB2 from '../../../../api-v2';
import { getRefusalReason } from '../../../../api-v2/server/login';
import { type AddServerData, hasCredentials } from './AddServerData';
import { VALIDATION_RESPONSE_STRINGS } from './validationResponseStrings';

/** Tries the typed log-in where there is a single recorder to try it on. Gives why it has failed, unless it has succeeded. */
export async function checkLogin(data: AddServerData): Promise<string | undefined> {
  const { serverList, authType, passthrough, username, password } = data;
  const server = serverList?.length === 1 ? serverList[0] : undefined;
  const isForServer = !passthrough && hasCredentials(data) && authType !== KZWEB2.serviceAuthTypes.qdm;
  if (!server || !isForServer) return undefined;

  const status = await new Promise<KZWEB2.ResponseStatus>((resolve) =>
    server.login(resolve, username, password),
  );
  if (!status.success) return getRefusalReason(status) || VALIDATION_RESPONSE_STRINGS.invalidLogin;
  server.logout(); // the web service logs in by itself once it is added
  return undefined;
}
