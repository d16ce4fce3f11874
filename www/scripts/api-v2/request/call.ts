import { getWish } from '@brinmoor/chain/wish';
import { config } from '../head/config';
import { log } from '../Logging';
import { ResponseStatus } from '../ResponseStatus';
import type { Service } from '../Service';
import { ajax } from './ajax';
import { isRefusedStatus, noteFailure, noteRefusal, noteReply } from './answers';
import { GENERAL_ERROR } from './errorText';
import type { FailedRequest, Request } from './Request';
import { type Sent, saysNo } from './reading';
import { parseJson, readBareValue } from './replyText';

/** How every operation reports: the status first, its results behind it exactly when `status.success` is true. */
export type Callback<Results extends readonly unknown[] = []> = (
  status: ResponseStatus,
  ...results: Partial<Results>
) => void;

/** A request by its path instead of its whole address. List values repeat their key unless told otherwise. */
export type ServiceRequest = Omit<Request, 'url' | 'success' | 'error'> & { path: string };

export type CallOptions<Results extends readonly unknown[] = readonly unknown[]> = {
  /** The member that makes a reply worth reading even where it says `success` false, unless that is an empty list. */
  content?: string;
  /** The members without which a reply is a refusal, whatever else it says. */
  required?: readonly string[];
  /** Where the answer may be a bare text or number: the reply that it stands for, if any. */
  fromText?: (text: string) => Sent | undefined;
  /** What a failed request is reported as; without it, only that it failed. */
  explain?: (failed: FailedRequest) => string;
  /** What to report when the web service refuses, or its reply lacks what was asked for. */
  refusalText?: string;
  /** Which failed requests count as refused; without it, those whose HTTP status says so. */
  isRefusal?: (failed: FailedRequest) => boolean;
  /** The error code of a refusal, by the reply or by its HTTP status, where that must be told from other failures. */
  refusalCode?: number;
  /**
   * What a failure tells besides its text, by the JSON that came back, if any.
   * @param hasFailed whether the request itself has failed, rather than been refused in a reply
   */
  readFailure?: (reply: unknown, hasFailed: boolean) => { errorCode?: number; results?: Partial<Results> };
  /**
   * Ends what a reply has opened on the web service, as far as it tells: for one that can't be used, or that nobody waits for any
   * more. Such a request has more time, since each attempt leaves something to be ended.
   */
  close?: (reply: Sent) => void;
  /**
   * Whether a POST to an old web service on another site goes through a hidden frame instead of as a script. What stands in for
   * its reply says `success` and `xssPost`, and knows nothing.
   */
  allowsFormPost?: boolean;
};

/**
 * Sends a request and reports what `read` makes of the reply, or why there is nothing. `read` may throw where a
 * reply lacks what it must have. Whatever comes back, the callback is called once.
 */
export function call<Results extends readonly unknown[] | []>(
  service: Service,
  { path, ...request }: ServiceRequest,
  callback: Callback<Results> | undefined,
  read: (reply: Sent, headers: Headers) => Results,
  options: CallOptions<Results> = {},
): void {
  const {
    fromText,
    explain = () => GENERAL_ERROR,
    refusalText,
    isRefusal = ({ status }) => isRefusedStatus(status),
    refusalCode,
    readFailure,
    close,
    allowsFormPost,
  } = options;
  const unwrap = (answer: unknown) => (fromText ? readBareValue(answer, fromText) : answer);
  const dismiss = (answer: unknown) => {
    const reply = recordIn(unwrap(answer));
    if (reply) close?.(reply);
  };
  // Each result may be absent, which TypeScript can't tell while it doesn't know how many there are.
  const noResults = [] as readonly unknown[] as Partial<Results>;
  const fail = (
    errorText: string,
    isRefused: boolean,
    told: { errorCode?: number; results?: Partial<Results> } | undefined,
    code = isRefused ? refusalCode : undefined,
    failed?: FailedRequest,
  ) => {
    const status = new ResponseStatus(false, errorText, told?.errorCode ?? code);
    noteFailure(status, failed);
    callback?.(noteRefusal(status, isRefused), ...(told?.results ?? noResults));
  };
  const wish = getWish();
  ajax(
    {
      ...wish,
      repeatKeys: true,
      dataType: fromText ? 'text' : 'json',
      timeout: close && config.openingTimeout,
      hearLate: close && dismiss,
      ...request,
      rank: request.rank && (wish.rank ?? request.rank),
      url: service.url() + path,
      success(answer, headers, text) {
        const reply = unwrap(answer);
        const reading = readReply(reply, (record) => read(record, headers), options);
        if ('results' in reading) {
          callback?.(
            noteReply(new ResponseStatus(true, errorTextOf(recordIn(reply))), text),
            ...reading.results,
          );
          return;
        }
        if (!reading.isRefused) dismiss(answer);
        fail(refusalText ?? reading.errorText, reading.isRefused === true, readFailure?.(reply, false));
      },
      error(failed) {
        const { status } = failed;
        const wantsLogin = status === 401 || status === 403;
        fail(
          explain(failed),
          isRefusal(failed),
          readFailure?.(parseJson(failed.responseText), true),
          wantsLogin ? refusalCode : undefined,
          failed,
        );
      },
    },
    service,
    allowsFormPost,
  );
}

/** The record that an answer holds. Some web services wrap their JSON into a text once more. */
function recordIn(answer: unknown): Sent | undefined {
  const record = typeof answer === 'string' ? parseJson(answer) : answer;
  return typeof record === 'object' && record !== null && !Array.isArray(record)
    ? (record as Sent)
    : undefined;
}

/** A call that changes nothing on the web service, and so can wait for its turn there. */
export function ask<Results extends readonly unknown[] | []>(
  service: Service,
  request: ServiceRequest,
  callback: Callback<Results> | undefined,
  read: (reply: Sent, headers: Headers) => Results,
  options?: CallOptions<Results>,
): void {
  call(service, { rank: 'detail', ...request, isQuestion: true }, callback, read, options);
}

/** What a reply holds, or why nothing can be read from it. */
type Reading<Results> = { results: Results } | { errorText: string; isRefused?: true };

const unreadable = { errorText: GENERAL_ERROR };

export function readReply<Results extends readonly unknown[] | []>(
  reply: unknown,
  read: (reply: Sent) => Results,
  { content, required = [] }: Pick<CallOptions, 'content' | 'required'> = {},
): Reading<Results> {
  const record = recordIn(reply);
  if (!record) return unreadable;
  const refusal = getRefusal(record, content);
  if (refusal) return { errorText: refusal, isRefused: true };
  if (required.some((member) => !record[member])) {
    return { errorText: errorTextOf(record) || GENERAL_ERROR };
  }
  try {
    return { results: read(record) };
  } catch (error) {
    // The error's message may quote the reply, and the log may be sent to the support.
    log('A reply could not be read.', error instanceof Error ? error.name : typeof error);
    return unreadable;
  }
}

/** Why the web service refused, or nothing. */
export function getRefusal(reply: Sent, content?: string): string | undefined {
  if (!saysNo(reply)) return undefined;
  const sent = (content && reply[content]) ?? undefined;
  const isEmpty = Array.isArray(sent) && sent.length === 0; // beside a refusal, that is no list
  if (sent !== undefined && !isEmpty) return undefined;
  return errorTextOf(reply) || GENERAL_ERROR;
}

/** Reads only a reply that says `success`: for the operations where silence is no consent. */
export const confirmed =
  <Results>(read: (reply: Sent) => Results) =>
  (reply: Sent): Results => {
    if (!reply.success) throw new TypeError('a confirmation was expected');
    return read(reply);
  };

/** For the operations that have no result but their success. */
export const readConfirmation = confirmed((): [] => []);

/** A success may have one too, as a remark. */
function errorTextOf(reply: unknown): string {
  const { errorText } = reply as { errorText?: unknown };
  return typeof errorText === 'string' ? errorText : '';
}

/** Refuses an operation whose outcome nobody would hear of. */
export function requireCallback(callback: unknown): void {
  if (typeof callback !== 'function') throw new Error('Callback required');
}
