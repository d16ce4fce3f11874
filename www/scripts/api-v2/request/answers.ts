import type { ResponseStatus } from '../ResponseStatus';

/* What is known of an answer beside its status. */

/** What the web service has sent for each status, word by word. */
const replies = new WeakMap<ResponseStatus, string>();

const refusals = new WeakSet<ResponseStatus>();

export function noteReply(status: ResponseStatus, text: string | undefined): ResponseStatus {
  if (text) replies.set(status, text);
  return status;
}

export function noteRefusal(status: ResponseStatus, isRefused: boolean): ResponseStatus {
  if (isRefused) refusals.add(status);
  return status;
}

/** Whether two answers to the same question are the same word by word, so that the later one brings nothing new. */
export function isSameReply(status: ResponseStatus, earlier: ResponseStatus | undefined): boolean {
  const text = replies.get(status);
  return text !== undefined && earlier !== undefined && replies.get(earlier) === text;
}

/** Whether the web service has refused, rather than failed to answer. */
export const isRefusal = (status: ResponseStatus): boolean => refusals.has(status);
