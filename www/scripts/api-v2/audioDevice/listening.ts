/*
 * Builds the address at which an audio device is heard, live or from a search, and throws before
 * that if the device can't be listened to.
 */
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { withFieldsAndTime } from '../request/mediaAddress';
import type { AudioDevice } from '../video';

/** Frames of a search, the first and the last; without a search, the live sound. */
export type Recording = { searchId?: ItemId; start?: number; end?: number };

export function getListeningAddress(
  { server, id, enabled, supportsInput }: AudioDevice,
  type: string,
  { searchId, start, end }: Recording,
): string {
  if (!enabled || !supportsInput) {
    throw new Error('Audio device is not enabled or does not support audio input.');
  }
  // A missing id and an empty one both mean live sound; `start` and `end` are then left out.
  const isLive = (searchId ?? '') === '';
  const source = isLive ? { s: server.sessionId } : { s: searchId, startFrame: start, endFrame: end };
  return withFieldsAndTime(server.service.url() + urls.audio, { ...source, a: id, type });
}
