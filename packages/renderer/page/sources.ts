/** The application's candidates, for this package's page and its tests. */
import * as KZWEB2 from '../../../www/scripts/api-v2';
import { LivePlayerSources } from '../../../www/scripts/ovra.app.bundle/libs/video/LivePlayerSources';
import { SearchPlayerSources } from '../../../www/scripts/ovra.app.bundle/libs/video/SearchPlayerSources';
import type { SearchSourceRange, Source } from '../index';

export type Kind = Source['key'];

/**
 * What it takes to build a source without asking the service again.
 */
export type Camera = {
  /** The address of its web service. */
  host: string;
  session: string;
  id: string | number;
  fps: number;
  width?: number;
  height?: number;
};

/** The best first. */
export const LIVE_KINDS: readonly Kind[] = [
  'websocket-h264',
  'websocket-jpeg',
  'websocket-transcoded-jpeg',
  'http-polling-transcoded-jpeg',
  'http-polling-jpeg',
];
export const RECORDER_KINDS: readonly Kind[] = ['http-polling-transcoded-jpeg', 'http-polling-jpeg'];
/**
 * The archive is no part of `RECORDER_KINDS`, so `openRecording` turns to it only when it is asked
 * for by name.
 */
export const RECORDED_KINDS: readonly Kind[] = [...RECORDER_KINDS, 'cloud-drive-mp4'];

const TRANSCODED_QUALITY = 7;

/**
 * Maps a way of delivery to the format a camera must list for it. The test for "transcoded" has to
 * come before plain JPEG is assumed: `http-polling-transcoded-jpeg` ends like `http-polling-jpeg`,
 * yet needs another format.
 */
export function formatOf(kind: Kind): string {
  const { cameraFormats } = KZWEB2;
  if (kind === 'websocket-h264' || kind === 'cloud-drive-mp4') return cameraFormats.h264;
  return kind.includes('transcoded') ? cameraFormats.transcodedJpeg : cameraFormats.jpeg;
}

/** Those of some kinds that a camera offers. */
export const offeredKinds = (kinds: readonly Kind[], formats: readonly string[]): Kind[] =>
  kinds.filter((kind) => formats.includes(formatOf(kind)));

/** What the client library would know of the camera. */
function toListed({ host, session, id, fps, width, height }: Camera): KZWEB2.Camera {
  const server = new KZWEB2.Server(new KZWEB2.Service(host), '', '', false, session);
  // One missing or zero side makes the whole size unknown.
  const resolution = width && height ? new KZWEB2.CameraResolution(width, height) : null;
  return Object.assign(new KZWEB2.Camera(server, id), { frameRate: fps, resolution });
}

export function liveSource(kind: Kind, camera: Camera): Source {
  // The stream's name depends on the camera alone: camera 7 gives `renderer7` for every kind and
  // in every panel that repeats it.
  const [listed, streamId] = [toListed(camera), `renderer${camera.id}`];
  switch (kind) {
    case 'websocket-h264':
      return LivePlayerSources.websocketH264(listed, streamId);
    case 'websocket-jpeg':
      return LivePlayerSources.websocketJPEG(listed, streamId);
    case 'websocket-transcoded-jpeg':
      return LivePlayerSources.websocketTranscodedJPEG(listed, streamId, TRANSCODED_QUALITY);
    case 'http-polling-transcoded-jpeg':
      return LivePlayerSources.httpPollingTranscodedJPEG(listed, streamId, TRANSCODED_QUALITY);
    // Takes whatever the cases above leave, even a kind that isn't live, so callers should pass
    // only those of `LIVE_KINDS`.
    default:
      return LivePlayerSources.httpPollingJPEG(listed, streamId);
  }
}

type RecordedSearch = { id: string; isLegacy: boolean; ranges: readonly SearchSourceRange[] };

/**
 * Two choices are combined: the kind picks the transcoded or the plain JPEG, and `isLegacy` picks
 * the builder for the older service. As in `liveSource`, a kind that isn't named falls to plain
 * JPEG.
 */
export function recordedSource(kind: Kind, camera: Camera, { id, isLegacy, ranges }: RecordedSearch): Source {
  const listed = toListed(camera);
  // Taken out of their object and called on their own, so these builders can't rely on `this`.
  const { httpPollingJPEG, httpPollingTranscodedJPEG } = SearchPlayerSources;
  const { legacyHTTPPollingJPEG, legacyHTTPPollingTranscodedJPEG } = SearchPlayerSources;
  if (kind === 'http-polling-transcoded-jpeg') {
    const build = isLegacy ? legacyHTTPPollingTranscodedJPEG : httpPollingTranscodedJPEG;
    return build(listed, id, ranges, TRANSCODED_QUALITY);
  }
  return (isLegacy ? legacyHTTPPollingJPEG : httpPollingJPEG)(listed, id, ranges);
}
