import { cameraFormats } from '../head/mediaTypes';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { getDefaultStreamId } from '../util/streamId';
import type { Camera } from './Camera';

type FrameOptions = {
  width: number;
  height: number;
  quality: number;
  searchId?: ItemId;
  streamId?: string;
};

/** The address of one frame, live or of a recorded search; the empty text when the camera offers none. */
export function getFrameAddress(camera: Camera, options: FrameOptions): string {
  const { width, height, quality, searchId, streamId = getDefaultStreamId() } = options;
  const { server, id, sourceCamera } = camera;
  const search = searchId === undefined ? [] : [`search_id=${searchId}`];
  if (isTranscodedOnly(sourceCamera)) {
    // An older web service, which has another path for frames.
    const size = [`q=${quality}`, `w=${width}`, `h=${height}`];
    const parameters = [`s=${server.sessionId}`, `camera=${id}`, ...size, ...search, `stream=${streamId}`];
    return addressOf(camera, urls.legacyGetFrame, parameters);
  }
  if (!sourceCamera.supportsGetFrame()) return '';
  const format = isNativeBetter(camera, options)
    ? [`format=${cameraFormats.jpeg}`]
    : [`w=${width}`, `h=${height}`, `q=${quality}`, `format=${cameraFormats.transcodedJpeg}`];
  const parameters = [`s=${server.sessionId}`, `camera=${id}`, `stream=${streamId}`, ...search, ...format];
  return addressOf(camera, urls.video, parameters);
}

const isTranscodedOnly = ({ formats }: Camera): boolean =>
  formats.length === 1 && formats[0] === cameraFormats.transcodedJpeg;

/** Whether the camera's own frame is taken as it is, which spares the web service the work. */
function isNativeBetter(camera: Camera, { width, height, quality }: FrameOptions): boolean {
  if (!camera.formats.includes(cameraFormats.transcodedJpeg)) return true;
  const { jpegForwarding } = camera.server.service;
  return jpegForwarding.enabled && jpegForwarding.shouldForward(camera, width, height, quality);
}

/** The time at the end keeps caches from answering. */
const addressOf = ({ server }: Camera, path: string, parameters: readonly string[]): string =>
  `${server.service.url()}${path}?${parameters.join(';')};${Date.now()}`;
