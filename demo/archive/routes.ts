import { readClip } from '../clips/clipFiles';
import { CLIP_DURATION, type ClipName } from '../clips/clips';
import { readUtcText } from '../dates';
import { byMethod, type DemoReply, type DemoRequest, type Route } from '../http';
import { Refusal } from '../Refusal';
import { keptOf } from '../recordings';
import type { Site } from '../Site';
import type { Recorder } from '../site/records';
import { ArchiveLogins } from './ArchiveLogins';
import { ARCHIVE_PATH } from './account';
import { byteRange } from './byteRange';

/** The copy of a camera. The archive has an id of its own for it; `address` is what the recorder calls it. */
type Copy = { id: string; address: string; recorder: Recorder; clip: ClipName };

/**
 * The cloud archive: a service of its own, which lodges at the same address. It has a copy of every camera that
 * sends H.264 on the recorders that use it, without the recorder's gaps: the camera's clip over and over, on a grid that begins with 1970.
 */
export function archiveRoutes(site: Site): [path: string, route: Route][] {
  const logins = new ArchiveLogins(site.archiveTokens);
  const copies = site.recorders.flatMap(copiesOf);
  const guarded = (path: string, route: Route): [string, Route] => [
    path,
    (request) => {
      logins.require(request);
      return route(request);
    },
  ];
  return [
    [`${ARCHIVE_PATH}/users/login`, byMethod({ POST: (request) => logins.logIn(request) })],
    guarded(`${ARCHIVE_PATH}/cameras`, (request) => listCameras(copies, request)),
    ...copies.flatMap((copy) => [
      guarded(`${ARCHIVE_PATH}/cameras/${copy.id}/archives`, (request) => listClips(copy, request)),
      guarded(`camera/${copy.address}/getbyid`, (request) => sendClip(copy, request)),
    ]),
  ];
}

function copiesOf(recorder: Recorder): Copy[] {
  if (!recorder.copiesTo?.includes('cloud')) return [];
  const macAddress = recorder.macAddress.replaceAll('-', '').toLowerCase();
  return recorder.cameras.flatMap(({ id, clip }) =>
    clip ? { id: `c-${recorder.id}-${id}`, address: `${macAddress}_${id}`, recorder, clip } : [],
  );
}

function listCameras(copies: readonly Copy[], { data }: DemoRequest): DemoReply {
  const count = Number(data.get('count')) || copies.length;
  const page = Number(data.get('page')) || 1;
  const listed = copies.slice((page - 1) * count, page * count);
  return { body: { message: listed.map(({ id, address }) => ({ id, mac_address: address })) } };
}

/** The starts of the clips that reach into a span. A clip is there once it is over. */
function clipsIn({ recorder }: Copy, start: number, end: number): number[] {
  const kept = keptOf(recorder, { start, end });
  const starts: number[] = [];
  for (let next = kept.start - (kept.start % CLIP_DURATION); next < kept.end; next += CLIP_DURATION) {
    if (next + CLIP_DURATION <= Date.now()) starts.push(next);
  }
  return starts;
}

function listClips(copy: Copy, { data }: DemoRequest): DemoReply {
  const timeOf = (name: string) => readUtcText(data.get(name)).getTime();
  const message = clipsIn(copy, timeOf('start'), timeOf('stop')).map((start) => ({
    id: `clip-${start}`,
    blob_tier: 1,
    metadata: JSON.stringify({
      start_time: start,
      end_time: start + CLIP_DURATION,
      recording_type: 'motion',
    }),
  }));
  return { body: { message } };
}

function sendClip(copy: Copy, { data, incoming }: DemoRequest): DemoReply {
  const start = Number(data.get('clipid')?.match(/^clip-(\d+)$/)?.[1]);
  if (!clipsIn(copy, start, start + CLIP_DURATION).includes(start)) throw new Refusal('Unknown clip', 404);
  const headers = { 'Content-Type': 'video/mp4', 'Cache-Control': 'private, max-age=3600' };
  return byteRange(readClip(copy.clip), incoming.headers.range, headers);
}
