import { config } from '../head/config';

/** A new value for the `stream` parameter: the web service keeps one state of playback for each. */
export function generateStreamId(): string {
  const random = crypto.getRandomValues(new Uint32Array(2));
  return Array.from(random, (part) => part.toString(36)).join('');
}

/** The stream id of every request that names none; the same for the rest of the run. */
export function getDefaultStreamId(): string {
  config.defaultStreamId ??= generateStreamId();
  return config.defaultStreamId;
}
