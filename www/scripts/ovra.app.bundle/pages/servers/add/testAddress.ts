import * as KZWEB2 from '../../../../api-v2';
import { isHttpsOnly, schemeOf } from '../../../libs/connection/enteredAddress';
import { NetworkUtils } from '../../../libs/connection/NetworkUtils';
import { selectProtocol } from '../../../libs/connection/selectProtocol';
import type { AddServerData } from './AddServerData';
import { normaliseAddress } from './addresses';
import { VALIDATION_RESPONSE_STRINGS } from './validationResponseStrings';

/**
 * Asks what there is at an address, and gives the fields of the form that say so. Once `signal` is aborted, no
 * further request is sent, and the answer is of no use.
 */
export async function testAddress(typed: string, signal: AbortSignal): Promise<Partial<AddServerData>> {
  const { serverType, secureServerType } = VALIDATION_RESPONSE_STRINGS;
  const noWebService = { serverResponse: isHttpsOnly(typed.trim()) ? secureServerType : serverType };
  const url = await findUrl(typed);
  if (!url || signal.aborted) return noWebService;

  const service = new KZWEB2.Service(url);
  service.ignoreXss = true;
  const authType = await ask<string>((callback) => service.auth.getType(callback));
  if (!authType || signal.aborted) return noWebService;
  if (authType === KZWEB2.serviceAuthTypes.qdm) {
    return { serverResponse: '', authType, serverName: KZ._('Tessaly Server'), serverCount: '1' };
  }

  const [servers, name = ''] = await Promise.all([
    ask<KZWEB2.Server[]>((callback) => service.getServers(callback)),
    ask<string>((callback) => service.friendlyName(callback)),
  ]);
  if (!servers) return { serverResponse: VALIDATION_RESPONSE_STRINGS.serverList };
  if (servers.length === 0) return { serverResponse: '', serverCount: '0' }; // it may have some at the next test
  const passthrough = servers.some((server) => server.isPassthroughServer());
  return {
    serverResponse: '',
    authType,
    name,
    passthrough,
    passthroughDisplay: passthrough,
    serverCount: String(servers.length),
    serverList: servers,
    serverName: servers.length === 1 ? (servers[0]?.name ?? '') : '',
  };
}

/** Nothing for a text without a host, such as "https://": the path of a request would be taken for one. */
async function findUrl(typed: string): Promise<string | undefined> {
  const url = normaliseAddress(typed);
  if (!NetworkUtils.parse(url)) return undefined;
  return schemeOf(typed.trim()) ? url : selectProtocol(url, url);
}

/** The first result of a call; nothing when it has failed. */
const ask = <Result>(call: (callback: KZWEB2.Callback<[Result]>) => void) =>
  new Promise<Result | undefined>((resolve) => call((_status, result) => resolve(result)));
