import type { Rank } from '@brinmoor/chain/sendInTurn';
import type { ResponseStatus } from '../ResponseStatus';

type ParameterValue = string | number | boolean | null | undefined;

export type Parameters = Record<string, ParameterValue | readonly ParameterValue[]>;

/** What is left of a request that did not succeed. */
export type FailedRequest = {
  /** The HTTP status; 0 when no reply came. */
  status: number;
  /** "timeout" when the time ran out. */
  statusText: string;
  responseText: string;
  headers: Headers;
};

/** A request that no HTTP reply came to. */
export const withoutReply = (statusText: 'timeout' | 'error'): FailedRequest => ({
  status: 0,
  statusText,
  responseText: '',
  headers: new Headers(),
});

/** One request to a web service. Exactly one of `success` and `error` is called, once. */
export type Request = {
  /** The whole address; a query in it is kept, `data` of a GET is added behind it. */
  url: string;
  method?: 'GET' | 'POST' | 'PUT' | 'DELETE';
  /** Query of a GET, form fields of the other methods. An absent value is sent as an empty one. */
  data?: Parameters;
  /** Bytes to post as they are, in place of form fields. */
  body?: Blob | BufferSource;
  /** What the reply has to be. `script` is JSON wrapped into a script, the road to old cross-site services. */
  dataType?: 'json' | 'text' | 'script';
  /** Sends the list `s: [a, b]` as `s=a&s=b` instead of `s[]=a&s[]=b`. */
  repeatKeys?: boolean;
  headers?: Record<string, string>;
  /** Sends cookies and authorisation along with a cross-origin request. */
  withCredentials?: boolean;
  /** The one HTTP status that counts as a success, where not every one from 200 to 299 does. */
  successStatus?: number;
  /** Whether it waits for its turn at the host, and how long. Without this, it leaves at once, as a command does. */
  rank?: Rank | undefined;
  /** Is asked at its turn: when it says no, the request fails instead of being sent. */
  isWanted?: (() => boolean) | undefined;
  /** Is aborted with the network in which it was to be sent. Then it fails, whatever it may have opened. */
  network?: AbortSignal;
  /** Gives the address for each attempt anew. Without one, the request fails. */
  findUrl?: (() => Promise<string | undefined>) | undefined;
  /** Hears where the web service was found then. */
  onFound?: (address: string) => void;
  /** It may do so, as a search may, and then nothing takes its turn away. */
  takesLong?: boolean;
  /** It fails once one of its recorders is silent, or it would hang with that. Questions that wait for a turn always do. */
  endsInSilence?: boolean;
  /** Milliseconds until the request counts as lost, from its turn on, or from when some of its reply has last come. */
  timeout?: number;
  /** Gives the request up: one that hasn't left yet never does, and what is answered later is not heard. */
  signal?: AbortSignal;
  /** Sends it to its end also when the page goes. */
  outlivesPage?: boolean;
  /** Changes nothing there, and so may be asked again. */
  isQuestion?: boolean;
  /**
   * Hears a reply that nobody waits for any more, which may have opened something. Without it, whoever gives up a request cuts
   * the connection.
   */
  hearLate?: (reply: unknown) => void;
  /**
   * Asks the web service for what it tells everybody. For requests whose refusal ends something, such as a log-in: it counts only
   * once that is answered, since a proxy refuses in the same way whatever it doesn't let through.
   */
  checkService?: (callback: (status: ResponseStatus) => void) => void;
  /** @param text the reply word by word, where that is known */
  success?: (reply: unknown, headers: Headers, text?: string) => void;
  error?: (failed: FailedRequest) => void;
};

const SECRETS = ['p', 'password', 'rvwPassword', 'token', 'newtoken', 'auth', 'privateKey'];

/** Whether a password is among the parameters, or a token that logs in as well. */
export const holdsSecret = (data: Parameters = {}): boolean => SECRETS.some((name) => name in data);

/** Names and values in the order in which they are sent, each element of a list by itself. */
export function toPairs(data: Parameters = {}, repeatKeys = false): [name: string, value: string][] {
  return Object.entries(data).flatMap(([name, value]) =>
    isList(value)
      ? value.map((element): [string, string] => [repeatKeys ? name : `${name}[]`, String(element ?? '')])
      : [[name, String(value ?? '')]],
  );
}

/** The parameters as the web service reads them, percent-encoded and joined. */
export function encodeParameters(data?: Parameters, repeatKeys?: boolean): string {
  return toPairs(data, repeatKeys)
    .map((pair) => pair.map(encode).join('='))
    .join('&');
}

/** Half of a character, as a name that was cut off may end with, can't be encoded. */
export const encode = (text: string): string => encodeURIComponent(text.replace(/\p{Surrogate}/gu, '\uFFFD'));

function isList(value: Parameters[string]): value is readonly ParameterValue[] {
  return Array.isArray(value);
}

/** The address with the parameters behind whatever query it already has. */
export function withQuery(url: string, query: string): string {
  if (!query) return url;
  return url + (url.includes('?') ? '&' : '?') + query;
}
