import type { FailedRequest } from './Request';

/** The text of every failure that says nothing about itself. */
export const GENERAL_ERROR = 'An error occurred.';

type FailureBody = { errorText?: unknown; errorCode?: unknown };

function bodyOf({ responseText }: FailedRequest): FailureBody {
  try {
    return (JSON.parse(responseText) as FailureBody | null) ?? {};
  } catch {
    return {}; // an HTML page or nothing at all says no more than the status does
  }
}

/** What a failed request says went wrong. */
export function getErrorText(failed: FailedRequest): string {
  const { errorText } = bodyOf(failed);
  return typeof errorText === 'string' && errorText ? errorText : GENERAL_ERROR;
}

/** The error code of a failed request, where its reply has one. */
export function getErrorCode(failed: FailedRequest): number | undefined {
  const { errorCode } = bodyOf(failed);
  return typeof errorCode === 'number' ? errorCode : undefined;
}
