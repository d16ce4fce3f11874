import * as KZWEB2 from '../../../api-v2';
import { isRefusal } from '../../../api-v2/request/answers';
import { answerAtOnce } from './answerOf';
import { NetworkUtils } from './NetworkUtils';

/**
 * What tells one web service from all others, whatever network the device is in. Many sites have recorders of the same ids, and
 * web services of the same internal addresses; and those that a web service has detected change.
 */
export type Identity = {
  /** The serial numbers of its recorders. */
  serials: readonly string[];
  /** Addresses that lead to it from anywhere: the external one, that of its relay, and others that it has a certificate for. */
  waysIn: readonly string[];
};

export const getWaysIn = ({ external, relay } = new KZWEB2.ServiceAddresses()): readonly string[] =>
  [external, relay]
    .flatMap((address) => (address && NetworkUtils.buildAddressString(address)) || [])
    .filter((address) => !NetworkUtils.isPrivate(address)); // which some sites name all the same

export const getSerials = (servers: readonly KZWEB2.Server[]): readonly string[] =>
  servers.flatMap(({ detailInfo }) => detailInfo?.serialNo || []);

/**
 * Finds out whether a web service is the one that is known, by what it tells without a log-in. One is `silent` that says nothing of
 * itself, at least for now.
 */
export async function recognise(url: string, known: Identity): Promise<'right' | 'foreign' | 'silent'> {
  if (url.startsWith('https:') && known.waysIn.includes(url)) return 'right'; // nobody else has a certificate for it
  const service = new KZWEB2.Service(url);
  service.ignoreXss = true;
  const [listing, servers = []] = await answerAtOnce<KZWEB2.Server[]>((callback) =>
    service.getServers(callback),
  );
  const serials = getSerials(servers);
  if (hasOneOf(serials, known.serials)) return 'right';

  const [, addresses] = await answerAtOnce<KZWEB2.ServiceAddresses>((callback) =>
    service.getAddresses(callback),
  );
  const waysIn = getWaysIn(addresses);
  if (hasOneOf(waysIn, known.waysIn)) return 'right';
  // One that has just restarted may list no recorder yet.
  return serials.length > 0 || waysIn.length > 0 || isRefusal(listing) ? 'foreign' : 'silent';
}

const hasOneOf = (told: readonly string[], known: readonly string[]): boolean =>
  told.some((each) => known.includes(each));
