import type { ResponseStatus } from '../ResponseStatus';
import { GENERAL_ERROR, getErrorText } from './errorText';
import type { FailedRequest } from './Request';

/* What is known of an answer beside its status. */

/** What the web service has sent for each status, word by word. */
const replies = new WeakMap<ResponseStatus, string>();

const refusals = new WeakSet<ResponseStatus>();

/** What is left of each request that has failed. */
const failures = new WeakMap<ResponseStatus, FailedRequest>();

export function noteReply(status: ResponseStatus, text: string | undefined): ResponseStatus {
  if (text) replies.set(status, text);
  return status;
}

/** Whoever makes a status out of another one carries its refusal over. */
export function noteRefusal(status: ResponseStatus, isRefused = true): ResponseStatus {
  if (isRefused) refusals.add(status);
  return status;
}

export function noteFailure(status: ResponseStatus, failed: FailedRequest | undefined): void {
  if (failed) failures.set(status, failed);
}

/** Why a call has failed, for a log: what it was reported as, what the web service has said besides, and how the request ended. */
export function describeFailure(status: ResponseStatus): string {
  const failed = failures.get(status);
  if (!failed) return status.errorText;
  const told = getErrorText(failed);
  const isMore = told !== GENERAL_ERROR && told !== status.errorText;
  const end = failed.status ? `HTTP ${failed.status}` : `no reply: ${failed.statusText}`;
  return `${status.errorText} ${isMore ? `${told} ` : ''}(${end})`;
}

/** Whether two answers to the same question are the same word by word, so that the later one brings nothing new. */
export function isSameReply(status: ResponseStatus, earlier: ResponseStatus | undefined): boolean {
  const text = replies.get(status);
  return text !== undefined && earlier !== undefined && replies.get(earlier) === text;
}

/** Whether an HTTP status says no. 408 only says that it took too long, and nobody knows what has come of it. */
export const isRefusedStatus = (status: number): boolean => status >= 400 && status < 500 && status !== 408;

/** Whether it was refused, by the web service or here already, rather than not answered. */
export const isRefusal = (status: ResponseStatus): boolean => refusals.has(status);

/** Whether it was refused for want of a log-in to the web service itself. */
export const isLoginWanted = (status: ResponseStatus): boolean => failures.get(status)?.status === 401;

/** Whether it took too long, whoever has given it up: the web service, something in between or the client. */
export function isOverdue(status: ResponseStatus): boolean {
  const failed = failures.get(status);
  return failed?.status === 408 || failed?.status === 504 || failed?.statusText === 'timeout';
}

/** Whether there is nothing at that address. A proxy may say so too, unless the request had the web service checked. */
export const isPathMissing = (status: ResponseStatus): boolean => failures.get(status)?.status === 404;

/** Whether anything has come back, whatever it says, so that the request can't have got lost. */
export const isAnswered = (status: ResponseStatus): boolean => failures.get(status)?.status !== 0;
