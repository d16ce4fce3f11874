import * as KZWEB2 from '../../../../api-v2';
import { getNetwork, untilAwake } from '../../../../api-v2/request/network';
import { answerAtOnce } from '../../../libs/connection/answerOf';
import { resolveEnteredAddress } from '../../../libs/connection/enteredAddress';
import { findWebService, type SearchFailure } from '../../../libs/connection/findWebService';
import { toUrl } from '../../../stores/container/WebService';
import type { AddServerData } from './AddServerData';
import { isPartOfIp } from './addresses';
import { VALIDATION_RESPONSE_STRINGS } from './validationResponseStrings';

/**
 * Asks what there is at an address, and gives the fields of the form that say so. Once `signal` is aborted, no
 * further request is sent, and the answer is of no use.
 */
export async function testAddress(typed: string, signal: AbortSignal): Promise<Partial<AddServerData>> {
  const network = getNetwork();
  const answer = await ask(typed, signal);
  const wasCutOff = network.aborted || network !== getNetwork();
  if (!answer.serverResponse || !wasCutOff || signal.aborted) return answer;
  await untilAwake(); // a phone call has come, which says nothing of the address
  return testAddress(typed, signal);
}

async function ask(typed: string, signal: AbortSignal): Promise<Partial<AddServerData>> {
  if (isPartOfIp(typed)) return { serverResponse: explain('silent') };
  const [first = [], ...others] = resolveEnteredAddress(toUrl(typed));
  const found = await findWebService({ first, others }, signal);
  if (found.state !== 'found' || signal.aborted) return { serverResponse: explain(found.state) };

  const service = new KZWEB2.Service(found.address);
  service.ignoreXss = true;
  const [, authType] = await answerAtOnce<string>((callback) => service.auth.getType(callback));
  if (!authType || signal.aborted) return { serverResponse: explain('silent') };
  if (authType === KZWEB2.serviceAuthTypes.qdm) {
    return { serverResponse: '', authType, serverName: KZ._('Tessaly Server'), serverCount: '1', found };
  }

  const [[, servers], [, name = '']] = await Promise.all([
    answerAtOnce<KZWEB2.Server[]>((callback) => service.getServers(callback)),
    answerAtOnce<string>((callback) => service.friendlyName(callback)),
  ]);
  if (!servers) return { serverResponse: VALIDATION_RESPONSE_STRINGS.serverList };
  if (servers.length === 0) return { serverResponse: '', serverCount: '0' }; // it may have some at the next test
  const passthrough = servers.some((server) => server.isPassthroughServer() || server.canAutoLogin);
  return {
    serverResponse: '',
    authType,
    name,
    passthrough,
    passthroughDisplay: passthrough,
    serverCount: String(servers.length),
    serverList: servers,
    serverName: servers.length === 1 ? (servers[0]?.name ?? '') : '',
    found,
  };
}

function explain(state: SearchFailure | 'found'): string {
  const { serverType, unsupported } = VALIDATION_RESPONSE_STRINGS;
  return state === 'unsupported' ? unsupported : serverType;
}
