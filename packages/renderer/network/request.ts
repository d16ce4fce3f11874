import { listenTo } from '@brinmoor/chain/listenTo';
import { runOutOfTime } from '@brinmoor/chain/runOutOfTime';
import { type Rank, sendInTurn } from '@brinmoor/chain/sendInTurn';
import { endingWith } from '../timing/endingWith';
import { followNetwork } from './newNetwork';
import { StreamFailure } from './StreamFailure';

type RequestOptions = {
  /** Milliseconds from its turn, or from when it is known to wait for a silent recorder. A slow network has more: see `isNetworkSlow`. */
  timeout: number;
  /**
   * A live picture must not pass for the present one when it is late: no network gives it more time. One that is to be kept has it
   * on any network, for as long as some more of it comes.
   */
  purpose?: 'live' | 'keeping' | undefined;
  signal?: AbortSignal | undefined;
  /** Whatever is no picture says how urgent it is. */
  rank?: Rank;
  /** Is called with each turn, and gives what is wanted by then, if anything. It lies on the same host. */
  getAddress?: () => string | undefined;
  /** Sends cookies also to another host than the page's own. */
  withCredentials?: boolean;
  keepalive?: boolean;
};

/**
 * A reply was still arriving when its time was over. From then on, time runs out only while nothing comes. To listen for that costs
 * more than the reply itself, which would be felt where a quick network brings many pictures each second.
 */
let isNetworkSlow = false;

followNetwork(() => {
  isNetworkSlow = false;
});

const SERVICE_UNAVAILABLE = 503;

/** What a web service answers whose log-in has ended: there will be another one, unless the user may not see this at all. */
const LOGGED_OUT = [401, 403];

/**
 * Asks a web service in its turn and reads its reply, both within the time-out. A failed status rejects. Gives nothing only when
 * nothing was wanted any more.
 *
 * @param address names the recorder and the camera, by which all who wait are told apart
 */
export async function request<Reply>(
  address: string,
  { timeout, purpose, signal, rank = 'picture', getAddress, withCredentials, keepalive }: RequestOptions,
  read: (response: Response) => Promise<Reply>,
): Promise<Reply | undefined> {
  signal?.throwIfAborted();
  const own = endingWith(signal);
  let isArriving = false;
  let stopClock = () => {};
  const startClock = () => {
    stopClock();
    stopClock = runOutOfTime(timeout, () => {
      isNetworkSlow ||= isArriving;
      own.abort(new StreamFailure('timeout'));
    });
  };
  try {
    return await sendInTurn({
      address,
      rank,
      signal: own.signal,
      onTurn: startClock,
      send(turn) {
        const wanted = getAddress ? getAddress() : address;
        if (!wanted) return undefined;
        return fetch(wanted, {
          cache: 'no-store',
          // A page from there may be known by a cookie, also to a proxy on the way.
          credentials: withCredentials ? 'include' : 'same-origin',
          keepalive,
          signal: turn,
        });
      },
      read(response) {
        checkStatus(response);
        isArriving = true;
        const hasMoreTime = purpose === 'keeping' || (isNetworkSlow && purpose !== 'live');
        return read(hasMoreTime ? listenTo(response, startClock) : response);
      },
    });
  } catch (error) {
    throw own.signal.aborted ? own.signal.reason : error; // not every browser hands on the time-out
  } finally {
    stopClock();
    own.abort();
  }
}

/** Fails as a stream does that gets such an answer. */
export function checkStatus({ ok, status }: Pick<Response, 'ok' | 'status'>): void {
  if (status === SERVICE_UNAVAILABLE) throw new StreamFailure('noVideoAvailable', 'refused', status);
  if (!ok)
    throw new StreamFailure('retrievalError', LOGGED_OUT.includes(status) ? 'loggedOut' : 'refused', status);
}
