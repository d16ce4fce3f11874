import { config } from '../head/config';

/** Tells the web service which requests belong to one viewer; new at every call. */
export function generateStreamId(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(8));
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
}

/** The stream id of all requests that name none. */
export function getDefaultStreamId(): string {
  config.defaultStreamId ??= generateStreamId();
  return config.defaultStreamId;
}
