/*
 * Answers for the cloud archive: log-in, list of cameras, list of clips, snapshots and the clips
 * themselves. The copies are gathered once, when the routes are built, and each gets three paths
 * of its own. Apart from the log-in, a request first has to pass the cookie check. The handlers
 * then ask for the clips that reach into a span and narrow them down, to those wholly inside for a
 * list or to a single one for a file or picture.
 */
import { drawFrameOfClip } from '../cameraPictures';
import { readClip } from '../clips/clipFiles';
import { CLIP_FRAMES, clips } from '../clips/clips';
import { readUtcText } from '../dates';
import { frameAt } from '../frameTimes';
import { byMethod, type DemoReply, type DemoRequest, type Route } from '../http';
import { Refusal } from '../Refusal';
import type { Site } from '../Site';
import { ArchiveLogins } from './ArchiveLogins';
import { ARCHIVE_PATH } from './account';
import { byteRange } from './byteRange';
import { type Clip, type Copy, clipsIn, copiesIn, isOutOfReach } from './copies';

/**
 * The cloud archive: a service of its own, which lodges at the same address. It has a copy of every camera that
 * sends H.264 on the recorders that use it, and shows the camera's clip over and over.
 */
export function archiveRoutes(site: Site): [path: string, route: Route][] {
  const logins = new ArchiveLogins(site.archiveTokens);
  const copies = copiesIn(site);
  // Wraps a route so that the log-in is checked first. The check throws, so the route doesn't run
  // without a valid cookie.
  const guarded = (path: string, route: Route): [string, Route] => [
    path,
    (request) => {
      logins.require(request);
      return route(request);
    },
  ];
  return [
    [`${ARCHIVE_PATH}/users/login`, byMethod({ POST: (request) => logins.logIn(request) })],
    guarded(`${ARCHIVE_PATH}/cameras`, (request) => listCameras(site, copies, request)),
    ...copies.flatMap((copy) => [
      guarded(`${ARCHIVE_PATH}/cameras/${copy.id}/archives`, (request) => listClips(copy, request)),
      guarded(`${ARCHIVE_PATH}/cameras/${copy.id}/archives/snapshot`, (request) =>
        sendSnapshot(copy, request),
      ),
      guarded(`camera/${copy.address}/getbyid`, (request) => sendClip(copy, request)),
    ]),
  ];
}

function listCameras(site: Site, copies: readonly Copy[], { data }: DemoRequest): DemoReply {
  // These cameras belong to no recorder here. They come before the copies and are only listed: no
  // paths for clips are made for them.
  const foreign = Array.from({ length: site.foreignCloudCameras }, (_, index) => ({
    id: `f-${index + 1}`,
    mac_address: `00163eff0000_${index + 1}`,
  }));
  const all = [...foreign, ...copies.map(({ id, address }) => ({ id, mac_address: address }))];
  // A missing, zero or unreadable count means all cameras, and such a page means the first. With
  // 15 a page, page 2 takes places 15 to 29; a page after the end is empty.
  const count = Number(data.get('count')) || all.length;
  const page = Number(data.get('page')) || 1;
  return { body: { message: all.slice((page - 1) * count, page * count) } };
}

const timeIn = (data: URLSearchParams, name: string) => readUtcText(data.get(name)).getTime();

/** Only what lies wholly inside the span asked for. */
async function listClips(copy: Copy, { data }: DemoRequest): Promise<DemoReply> {
  const span = { start: timeIn(data, 'start'), end: timeIn(data, 'stop') };
  const clips = (await clipsIn(copy, span)).filter(
    ({ start, end }) => start >= span.start && end <= span.end,
  );
  const message = clips.map((clip) => ({
    id: idOf(clip),
    blob_tier: clip.tier,
    metadata: clip.metadata ?? describe(clip),
  }));
  return { body: { message } };
}

const idOf = ({ start }: Clip) => `clip-${start}`;

const describe = ({ start, end, type }: Clip) =>
  JSON.stringify({ start_time: start, end_time: end, recording_type: type });

async function sendClip(copy: Copy, { data, incoming }: DemoRequest): Promise<DemoReply> {
  const id = data.get('clipid') ?? '';
  const start = Number(id.replace('clip-', ''));
  // One millisecond is enough to find the clip that covers the start. Comparing the whole id then
  // turns down a time in the middle of a clip: it finds that clip, whose id names another start.
  const clip = (await clipsIn(copy, { start, end: start + 1 })).find((one) => idOf(one) === id);
  if (!clip || isOutOfReach(clip)) throw new Refusal('Unknown clip', 404);
  const headers = { 'Content-Type': 'video/mp4', 'Cache-Control': 'private, max-age=3600' };
  return byteRange(readClip(copy.clip), incoming.headers.range, headers);
}

async function sendSnapshot(copy: Copy, { data }: DemoRequest): Promise<DemoReply> {
  const time = timeIn(data, 'time');
  const [clip] = await clipsIn(copy, { start: time, end: time + 1 });
  if (!clip || isOutOfReach(clip)) throw new Refusal('Nothing recorded', 404);
  // Counted from the start of the clip, as the video begins anew with each one. The limit holds
  // the last frame when a clip goes on for longer than the video has frames.
  const frame = Math.min(CLIP_FRAMES - 1, frameAt(time - clip.start, clips[copy.clip].frameRate));
  const headers = { 'Content-Type': 'image/jpeg', 'Cache-Control': 'no-store' };
  return { body: await drawFrameOfClip(copy.clip, frame, copy.camera, copy.recorder), headers };
}
