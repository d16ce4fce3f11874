/*
 * Builds the addresses under which a web service gives a camera's frames, downloads, videos,
 * snapshots and thumbnails. The functions choose a resource and a format by what the camera
 * offers, collect the fields, and leave it to uncachedAddress or plainAddress to put the session
 * and the camera id in front. Frames, downloads and videos give an empty string where the camera
 * has nothing that fits, so callers must expect one. The session id is read at the time of the
 * call, and an address that is kept goes on naming the old one after a new log-in.
 */
import { cameraFormats } from '../head/mediaTypes';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { type Fields, toSocketAddress, withFields, withFieldsAndTime } from '../request/mediaAddress';
import { encode } from '../request/Request';
import { Date2IETF } from '../util/dates';
import { getDefaultStreamId } from '../util/streamId';
import type { Camera } from '../video';
import { isForwarded, isTranscodedOnly, jpegFields, type PictureSize, sizeFields } from './formats';

/** Where frames come from: a recorded search or, without one, the live picture. */
type Feed = { searchId?: ItemId; streamId?: string };

const { jpeg, transcodedJpeg } = cameraFormats;

export function getFrameAddress(camera: Camera, size: PictureSize, feed: Feed): string {
  // A digital-PTZ view is transcoded only on any web service: its source camera tells whether that is an older one.
  const { sourceCamera } = camera;
  const { stream, search_id } = feedFields(feed);
  if (isTranscodedOnly(sourceCamera)) {
    const { quality: q, width: w, height: h } = size;
    // The source camera only decides on the resource. The address names the camera that was
    // passed, so that a view shows its own part.
    return uncachedAddress(camera, urls.legacyGetFrame, { q, w, h, search_id, stream });
  }
  if (!sourceCamera.supportsGetFrame()) return '';
  return uncachedAddress(camera, urls.video, { stream, search_id, ...jpegFields(camera, size) });
}

/**
 * Unlike for frames, the camera itself is asked here and not its source: a view that has only
 * transcodedJpeg takes the legacy resource.
 */
export function getDownloadAddress(camera: Camera, fileName: string, quality: number, feed: Feed): string {
  const file = { download: fileName && encode(fileName), ...feedFields(feed) };
  if (isTranscodedOnly(camera)) return uncachedAddress(camera, urls.legacyGetFrame, { q: quality, ...file });
  if (!camera.supportsGetFrame()) return '';
  // A download has the camera's own size, so that the quality alone decides.
  const { jpegForwarding } = camera.server.service;
  const isForwarded = jpegForwarding.enabled && jpegForwarding.shouldForwardQuality(camera, quality);
  // Without transcodedJpeg among its formats, a camera gives its native picture whatever quality
  // was asked for.
  const isNative = isForwarded || !camera.formats.includes(transcodedJpeg);
  const format = isNative ? { format: jpeg } : { q: quality, format: transcodedJpeg };
  return uncachedAddress(camera, urls.video, { ...file, ...format });
}

export function getVideoAddress(
  camera: Camera,
  format: string,
  size: PictureSize,
  { fileName, isMultipart, ...feed }: Feed & { fileName?: string; isMultipart: boolean },
): string {
  // A camera that can only transcode has no video, even if the format asked for is on its list.
  if (!camera.formats.includes(format) || isTranscodedOnly(camera)) return '';
  return uncachedAddress(camera, urls.video, {
    format,
    ...feedFields(feed),
    ...sizeFields(format, size),
    download: fileName && encode(fileName),
    ...(isMultipart && { multipart_encode: 1 }),
  });
}

/**
 * The formats of the camera are not checked here, so the caller has to ask for one that it offers.
 */
export function getSocketAddress(camera: Camera, format: string, size: PictureSize, feed: Feed): string {
  const fields = { format, ...feedFields(feed), ...sizeFields(format, size) };
  return toSocketAddress(plainAddress(camera, urls.video, fields));
}

export function getSnapshotAddress(camera: Camera, time: Date, asked: string, size: PictureSize): string {
  // Only a wish for transcodedJpeg can turn into the native picture. Other formats stay as asked.
  const format = asked === transcodedJpeg && isForwarded(camera, size) ? jpeg : asked;
  // What is 0 is left to the web service.
  const chosen = Object.fromEntries(Object.entries(sizeFields(format, size)).filter(([, value]) => value));
  return plainAddress(camera, urls.searchSnapshot, { time: Date2IETF(time, true), format, ...chosen });
}

export const getThumbnailAddress = (camera: Camera, size: string): string =>
  plainAddress(camera, urls.cachedThumbnail, { size });

/**
 * Without a search id the field stays undefined, which stands for the live picture.
 */
const feedFields = ({ searchId, streamId }: Feed) => ({
  stream: streamId || getDefaultStreamId(),
  search_id: searchId,
});

/**
 * The time at the end makes each address a new one, so that the browser doesn't show an earlier
 * picture from its cache.
 */
const uncachedAddress = ({ server, id }: Camera, path: string, fields: Fields) =>
  withFieldsAndTime(server.service.url() + path, { s: server.sessionId, camera: id, ...fields });

const plainAddress = ({ server, id }: Camera, path: string, fields: Fields) =>
  withFields(server.service.url() + path, { s: server.sessionId, camera: id, ...fields }, '&');
