import * as KZWEB2 from '../../../api-v2';
import { isLoginWanted, isRefusal } from '../../../api-v2/request/answers';
import { getRecorders, type ListedRecorder } from '../../../api-v2/server/listedRecorders';
import { answerAtOnce } from './answerOf';
import { NetworkUtils } from './NetworkUtils';

/**
 * What tells one web service from all others, whatever network the device is in. Many sites have recorders of the same ids, and
 * web services of the same internal addresses; and those that a web service has detected change.
 */
export type Identity = {
  recorders: readonly ListedRecorder[];
  /** Addresses that lead to it from anywhere, as it names them: the external one, and that of its relay. Anybody can do so. */
  waysIn: readonly string[];
  /** Those at which it has been reached by HTTPS, also by way of a proxy that it knows nothing of. */
  secureAddresses?: readonly string[];
};

export const getWaysIn = ({ external, relay } = new KZWEB2.ServiceAddresses()): readonly string[] =>
  [external, relay]
    .flatMap((address) => (address && NetworkUtils.buildAddressString(address)) || [])
    .filter((address) => !NetworkUtils.isPrivate(address)); // which some sites name all the same

/** Of the recorders that are known, those in whose place a web service lists another one. */
const findExchanged = (known: readonly ListedRecorder[], listed: readonly ListedRecorder[]) =>
  withoutSerialsOf(known, listed).filter(({ id }) => listed.some((each) => each.id === id));

const hasSerial = (recorders: readonly ListedRecorder[], serial: string) =>
  recorders.some((each) => each.serial === serial);

const withoutSerialsOf = (recorders: readonly ListedRecorder[], others: readonly ListedRecorder[]) =>
  recorders.filter(({ serial }) => !hasSerial(others, serial));

/**
 * Whose recorders a web service lists. Sites that are set up alike number theirs alike, and may share one, such as that of the head
 * office. So where some have been exchanged, an address that leads there from anywhere has to tell. Without one, a site is known by
 * the larger part of its recorders. When half of them are others, under whatever ids, it may be either.
 */
export function judgeRecorders(
  { recorders, waysIn }: Identity,
  listed: readonly ListedRecorder[],
): 'right' | 'unclear' | 'foreign' {
  const kept = recorders.filter(({ serial }) => hasSerial(listed, serial)).length;
  const exchanged = findExchanged(recorders, listed).length;
  if (kept < Math.max(exchanged, 1) || (exchanged > 0 && waysIn.length > 0)) return 'foreign';
  const missing = recorders.length - kept;
  const replaced = Math.min(missing, withoutSerialsOf(listed, recorders).length);
  return kept > Math.max(exchanged, replaced) ? 'right' : 'unclear';
}

/** What a web service has told of its recorders while it proved to be the right one. */
export type ToldRecorders = {
  recorders?: readonly ListedRecorder[];
  /** Given where it may be another site. No stored password may go to the known ones that are missing there, nor to strangers. */
  doubtful?: { missing: readonly ListedRecorder[]; strangers: readonly ListedRecorder[] };
};

/**
 * One is `silent` that says nothing of itself, at least for now, and `unproven` where it lists no recorders: one's own that has just
 * restarted, or somebody else.
 */
export type Recognition = ({ state: 'right' } & ToldRecorders) | { state: 'foreign' | 'unproven' | 'silent' };

/**
 * Finds out whether a web service is the one that is known, by what it tells without a log-in. Anybody can name the addresses of another
 * one: so they count only beside a known recorder, or where a web service lists them only after a log-in.
 */
export async function recognise(url: string, known: Identity): Promise<Recognition> {
  const { waysIn: ownWays, secureAddresses = [] } = known;
  if (secureAddresses.includes(url)) return { state: 'right' }; // nobody else has a certificate for it
  const service = new KZWEB2.Service(url);
  service.ignoreXss = true;
  const [listing, servers = []] = await answerAtOnce<KZWEB2.Server[]>((callback) =>
    service.getServers(callback),
  );
  const recorders = getRecorders(servers);
  const judgement = judgeRecorders(known, recorders);
  if (judgement === 'right') return { state: 'right', recorders };

  const [, addresses] = await answerAtOnce<KZWEB2.ServiceAddresses>((callback) =>
    service.getAddresses(callback),
  );
  const waysIn = getWaysIn(addresses);
  const namesOwnWay = waysIn.some((way) => ownWays.includes(way) || secureAddresses.includes(way));
  const mayBeKnown =
    known.recorders.length === 0 || known.recorders.some(({ serial }) => hasSerial(recorders, serial));
  if (namesOwnWay && mayBeKnown) return { state: 'right', recorders };
  // One's own may have got a log-in of its own by now. Its recorders are told from others once it lists them again.
  if (namesOwnWay && isLoginWanted(listing))
    return { state: 'right', recorders, doubtful: { missing: known.recorders, strangers: [] } };
  if (judgement === 'unclear') {
    const missing = withoutSerialsOf(known.recorders, recorders);
    const strangers = withoutSerialsOf(recorders, known.recorders);
    return { state: 'right', recorders, doubtful: { missing, strangers } };
  }
  if (recorders.length > 0 || (waysIn.length > 0 && !namesOwnWay) || isRefusal(listing))
    return { state: 'foreign' };
  return { state: listing.success ? 'unproven' : 'silent' };
}
