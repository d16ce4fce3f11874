import * as KZWEB2 from '../../../../api-v2';
import { getNetwork, untilAwake } from '../../../../api-v2/request/network';
import { getRecorders } from '../../../../api-v2/server/listedRecorders';
import { getRefusalReason } from '../../../../api-v2/server/login';
import { answerOf } from '../../../libs/connection/answerOf';
import { recognise } from '../../../libs/connection/identity';
import { type AddServerData, hasCredentials } from './AddServerData';
import { VALIDATION_RESPONSE_STRINGS } from './validationResponseStrings';

/** Tries the typed log-in where there is a single recorder to try it on. Gives why it has failed, unless it has succeeded. */
export async function checkLogin(data: AddServerData): Promise<string | undefined> {
  const { serverList, authType, passthrough, username, password } = data;
  const server = serverList?.length === 1 ? serverList[0] : undefined;
  const isForServer = !passthrough && hasCredentials(data) && authType !== KZWEB2.serviceAuthTypes.qdm;
  if (!server || !isForServer) return undefined;

  // Minutes may have passed since the test, and the device may be in another network.
  const known = { recorders: getRecorders([server]), waysIn: [] };
  const address = server.service.url();
  server.service.findUrl = async () =>
    known.recorders.length === 0 || (await recognise(address, known)).state === 'right' ? address : undefined;
  const logIn = async (): Promise<KZWEB2.ResponseStatus> => {
    const network = getNetwork();
    const [status] = await answerOf((callback) => server.login(callback, username, password));
    if (status.success || !network.aborted) return status;
    await untilAwake(); // the user may have fetched the password from another application
    return logIn();
  };
  const status = await logIn();
  if (!status.success) return getRefusalReason(status) || VALIDATION_RESPONSE_STRINGS.invalidLogin;
  server.logout(); // the web service logs in by itself once it is added
  return undefined;
}
