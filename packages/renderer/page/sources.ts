/** Candidates as the application builds them, for this package's page and its tests. */
import { cameraFormats } from '../../../www/scripts/api-v2/head/mediaTypes';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import type { SearchSourceRange, Source } from '../index';

export type Kind = Source['key'];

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
export const RECORDED_KINDS: readonly Kind[] = [...RECORDER_KINDS, 'cloud-drive-mp4'];

const TRANSCODED_QUALITY = 7;

export function formatOf(kind: Kind): string {
  if (kind === 'websocket-h264' || kind === 'cloud-drive-mp4') return cameraFormats.h264;
  return kind.includes('transcoded') ? cameraFormats.transcodedJpeg : cameraFormats.jpeg;
}

/** Those of some kinds that a camera offers. */
export const offeredKinds = (kinds: readonly Kind[], formats: readonly string[]): Kind[] =>
  kinds.filter((kind) => formats.includes(formatOf(kind)));

function describe(key: Kind, { fps, width, height }: Camera): Omit<Source, 'src'> {
  const type = key === 'websocket-h264' ? 'video/x-kzws-H264' : 'video/x-kzws-JPEG';
  return { type, key, fps, width, height, quality: key.includes('transcoded') ? TRANSCODED_QUALITY : 10 };
}

export function liveSource(kind: Kind, camera: Camera): Source {
  const { host, session, id, width, height } = camera;
  const isSocket = kind.startsWith('websocket');
  const fields = [`stream=renderer${id}`, `s=${session}`, `camera=${id}`, `format=${formatOf(kind)}`];
  if (kind.includes('transcoded')) fields.push(`q=${TRANSCODED_QUALITY}`);
  if (kind === 'websocket-transcoded-jpeg' && width && height) fields.push(`w=${width}`, `h=${height}`);
  const src = `${isSocket ? host.replace('http', 'ws') : host}${urls.video}?${fields.join('&')}`;
  return { ...describe(kind, camera), src };
}

export function recordedSource(
  kind: Kind,
  camera: Camera,
  search: { id: string; isLegacy: boolean; ranges: readonly SearchSourceRange[] },
): Source {
  const path = search.isLegacy ? urls.video : urls.searchVideo;
  const fields = `s=${camera.session}&search_id=${search.id}&camera=${camera.id}&format=${formatOf(kind)}`;
  return { ...describe(kind, camera), src: `${camera.host}${path}?${fields}`, ranges: search.ranges };
}
