import type { FailedRequest } from './Request';
import { parseJson } from './replyText';

/** The text of every failure that says nothing about itself. */
export const GENERAL_ERROR = 'An error occurred.';

type FailureBody = { errorText?: unknown; errorCode?: unknown } | null | undefined;

/** What a failed request says went wrong. */
export function getErrorText({ responseText }: FailedRequest): string {
  const errorText = (parseJson(responseText) as FailureBody)?.errorText;
  return typeof errorText === 'string' && errorText ? errorText : GENERAL_ERROR;
}

/** The error code of a failed request, where its reply has one. */
export const getErrorCode = ({ responseText }: FailedRequest): number | undefined =>
  errorCodeOf(parseJson(responseText));

/** The same of a reply that has been read. */
export function errorCodeOf(reply: unknown): number | undefined {
  const errorCode = (reply as FailureBody)?.errorCode;
  return typeof errorCode === 'number' ? errorCode : undefined;
}
