/*
 * Builds the address of one still picture out of an open search, for a given camera, moment and
 * size.
 */
import { jpegFields, type PictureSize } from '../camera/formats';
import { urls } from '../head/urls';
import { withFieldsAndTime } from '../request/mediaAddress';
import { Date2IETF } from '../util/dates';
import { getDefaultStreamId } from '../util/streamId';
import type { Camera, Search } from '../video';

export function getSearchFrameAddress(
  { server, searchId }: Search,
  camera: Camera,
  time: Date,
  size: PictureSize,
  streamId?: string,
): string {
  // An empty text means that there is no address: callers have to check for it before they load a
  // picture.
  if (!server || !camera.supportsGetFrame()) return '';
  return withFieldsAndTime(server.service.url() + urls.searchVideo, {
    s: server.sessionId,
    search_id: searchId,
    camera: camera.id,
    time: Date2IETF(time, true),
    stream: streamId || getDefaultStreamId(),
    ...jpegFields(camera, size),
  });
}
