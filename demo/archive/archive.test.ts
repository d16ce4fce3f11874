/*
 * Checks the cloud archive from outside, through HTTP requests to a started demo service. Most
 * tests log in with a shared helper, which returns an ask function that sends the archive's
 * cookie, and then compare lists, clips and snapshots with a grid of clips counted from a recent
 * full hour. Others change the archive through the service's steering methods, or ask the web
 * service itself what it tells of the archive.
 */
import { expect, test } from 'vitest';
import { readClip } from '../clips/clipFiles';
import { CLIP_DURATION } from '../clips/clips';
import { cameraIds } from '../site/depot/cameras';
import type { DemoOptions } from '../steering';
import { numberOf } from '../testing/numberOf';
import { pixelsOf } from '../testing/pixelsOf';
import { startService } from '../testing/startService';
import { ARCHIVE_ACCOUNT, ARCHIVE_PATH } from './account';

/**
 * The start of the previous full hour: at 14:25 this is 13:00. Clips from there on are at least an
 * hour old, so they are over and written.
 */
const hour = new Date().setUTCMinutes(-60, 0, 0);
const file = readClip('numberedBaseline');
const snapshotPath = (time: number) =>
  `${ARCHIVE_PATH}/cameras/c-20-1/archives/snapshot?time=${new Date(time).toISOString()}`;
/**
 * The path holds the recorder's hardware address and the camera's id, whereas the archive's own
 * paths use "c-20-1" for the same camera.
 */
const clipPath = (start: number) => `camera/00163e400011_1/getbyid?clipid=clip-${start}`;

async function logInToArchive(
  body = JSON.stringify(ARCHIVE_ACCOUNT),
  options: DemoOptions = { recorders: ['testRoom'], serviceLogin: 'qdm' },
) {
  const { service, ask, get } = await startService(options);
  const { status, headers } = await ask(`${ARCHIVE_PATH}/users/login`, { method: 'POST', body });
  // The foreign cookie in front proves that the archive finds its own among several. After a
  // refused log-in there is no cookie to copy, and the text "undefined" takes its place, which
  // proves nothing to the archive.
  const cookie = `other=1; ${headers.get('Set-Cookie')?.split(';')[0]}`;
  return {
    service,
    status,
    get,
    // The second argument is merged into the headers, which is how a test sends a range.
    ask: (path: string, more = {}) => ask(path, { headers: { cookie, ...more } }),
  };
}

type Ask = (path: string) => Promise<{ body: unknown }>;

/** The clips of a camera between two times, with what their texts say. */
async function listClips(ask: Ask, start: number, stop: number, camera = 'c-20-1') {
  const span = [start, stop].map((time) => new Date(time).toISOString());
  const { body } = await ask(`${ARCHIVE_PATH}/cameras/${camera}/archives?start=${span[0]}&stop=${span[1]}`);
  const { message } = body as { message: { id: string; blob_tier: number; metadata: string }[] };
  // Parsing throws on broken metadata, so the test that sets such a text asks for the list
  // directly.
  return message.map(({ metadata, ...clip }) => ({ ...clip, ...JSON.parse(metadata) }));
}

test.each([JSON.stringify({ ...ARCHIVE_ACCOUNT, password: 'guess' }), 'no JSON'])(
  'who logs in with %s gets nothing',
  async (body) => {
    const { status, ask } = await logInToArchive(body);
    const replies = await Promise.all([ask(`${ARCHIVE_PATH}/cameras`), ask(clipPath(hour))]);
    expect([status, ...replies.map((reply) => reply.status)]).toEqual([401, 401, 401]);
  },
);

test('cameras come in pages, and their clips follow each other', async () => {
  const { ask } = await logInToArchive();
  // Page 2 of 15 covers places 15 to 29, and of the 16 cameras only the last one is left for it.
  expect((await ask(`${ARCHIVE_PATH}/cameras?count=15&page=2`)).body).toEqual({
    message: [{ id: 'c-20-16', mac_address: '00163e400011_16' }],
  });
  // The span ends one millisecond before the third clip does, so that clip is left out.
  const clips = await listClips(ask, hour, hour + 3 * CLIP_DURATION - 1);
  expect(clips).toMatchObject([
    { id: `clip-${hour}`, start_time: hour, end_time: hour + CLIP_DURATION },
    { start_time: hour + CLIP_DURATION }, // the third one doesn't lie wholly inside
  ]);
});

// The first time lies within a clip but isn't its start, the second is still to come, and the
// third is far older than what the archive keeps.
test.each([hour + 1, hour + 3 * 3_600_000, 0])('there is no clip that starts at %i', async (start) => {
  const { ask } = await logInToArchive();
  expect((await ask(clipPath(start))).status).toBe(404);
});

// Both ends of a range are included, so 4-7 is four bytes, the "ftyp" mark of an MP4 file. A range
// that begins at the file's length starts just after the last byte and can't be met.
test.each([
  { range: '', status: 200, bytes: file, told: null },
  { range: 'bytes=4-7', status: 206, bytes: Buffer.from('ftyp'), told: '4-7' },
  { range: 'bytes=100-', status: 206, bytes: file.subarray(100), told: `100-${file.length - 1}` },
  { range: 'bytes=-2', status: 206, bytes: file.subarray(-2), told: `${file.length - 2}-${file.length - 1}` },
  { range: `bytes=${file.length}-`, status: 416, bytes: Buffer.alloc(0), told: '*' },
])('the range $range of a clip is answered with $status', async ({ range, status, bytes, told }) => {
  const { ask } = await logInToArchive();
  const reply = await ask(clipPath(hour), { range });
  expect([reply.status, reply.bytes.equals(bytes)]).toEqual([status, true]);
  // For the whole file the expected value stays null, which is what a missing header gives.
  expect(reply.headers.get('Content-Range')).toBe(told && `bytes ${told}/${file.length}`);
});

const DAY = 24 * 3_600_000;

// The archive keeps twice the seven days, and the last three of those 14 are cold. A clip is thus
// warm up to day 11, cold on day 12 and gone on day 15.
test.each([
  { days: 1, tier: 1 },
  { days: 10, tier: 1 },
  { days: 12, tier: 3 },
  { days: 15, tier: undefined },
])(
  'after $days days, with a recorder that keeps seven, a clip lies in tier $tier',
  async ({ days, tier }) => {
    const { ask } = await logInToArchive();
    const start = hour - days * DAY;
    const [clip] = await listClips(ask, start, start + CLIP_DURATION);
    expect(clip?.blob_tier).toBe(tier);
    expect((await ask(clipPath(start))).status).toBe(tier === 1 ? 200 : 404);
    expect((await ask(snapshotPath(start))).status).toBe(tier === 1 ? 200 : 404);
  },
);

test('a snapshot is the frame that the clip shows at that time, at full size', async () => {
  const { ask } = await logInToArchive();
  // The time is 5.4 seconds into the second clip, which has to start again at its first frame: 81
  // frames in 5.4 seconds make 15 a second.
  const { bytes } = await ask(snapshotPath(hour + CLIP_DURATION + 5_400));
  expect(await numberOf(bytes)).toBe(81);
  expect(await pixelsOf(bytes)).toMatchObject({ width: 640, height: 360 });
});

test('clips are of all three types', async () => {
  const { ask } = await logInToArchive(undefined, { recorders: ['depot'] });
  const clips = await listClips(ask, hour - DAY, hour, `c-2-${cameraIds.mainGate}`);
  expect(new Set(clips.map(({ recording_type }) => recording_type))).toEqual(
    new Set(['none', 'motion', 'alarm']),
  );
});

test('a test can set the clips of a copy, with broken texts, and let the archive list more cameras', async () => {
  const { ask, service } = await logInToArchive();
  // What a clip leaves out is filled in: the second one gets tier 1. Tier 5 is out of reach, as
  // cold storage is.
  service.setClips(20, 1, [
    { start: 0, end: 8000, tier: 5, type: 'alarm' },
    { start: 8000, end: 20_000, metadata: 'no JSON' },
    { start: 20_000, end: 30_000 },
  ]);
  service.addCloudCameras(300);

  // The span stops at 20 seconds, exactly where the third clip starts, so only two are listed.
  const { body } = await ask(
    `${ARCHIVE_PATH}/cameras/c-20-1/archives?start=1970-01-01&stop=1970-01-01T00:00:20Z`,
  );
  expect(body).toMatchObject({
    message: [
      { id: 'clip-0', blob_tier: 5, metadata: '{"start_time":0,"end_time":8000,"recording_type":"alarm"}' },
      { id: 'clip-8000', blob_tier: 1, metadata: 'no JSON' },
    ],
  });
  expect([(await ask(clipPath(0))).status, (await ask(clipPath(8000))).status]).toEqual([404, 200]);
  const { message } = (await ask(`${ARCHIVE_PATH}/cameras?count=256&page=2`)).body as { message: unknown[] };
  // There are 316 cameras in all, and the first page takes 256, which leaves 60.
  expect(message).toHaveLength(300 + 16 - 256);
});

test('a recorder with copies in the archive tells the way into it', async () => {
  const { service, get } = await startService({ recorders: ['depot', 'warehouse'] });
  const { email: username, password } = ARCHIVE_ACCOUNT;
  const search = { enabled: true, address: service.url + ARCHIVE_PATH, username, password };
  expect((await get('archiveTargets', { s: 2 })).body).toMatchObject({ archiveTargets: [{ search }] });
  expect((await get('archiveTargets', { s: 12 })).body).toEqual({ success: true, archiveTargets: [] });
});

test('every other campus has copies in the archive, known by its own hardware address', async () => {
  const { ask, get } = await logInToArchive(undefined, { recorders: ['campus', 'campus', 'campus'] });
  const { list } = (await get('getServerList')).body as { list: { licenseInfo: { macAddress: string } }[] };
  // The gap in the pattern skips the second campus, which has no copies.
  const [first = '', , third = ''] = list.map(({ licenseInfo }) => licenseInfo.macAddress);
  const { message } = (await ask(`${ARCHIVE_PATH}/cameras`)).body as { message: { mac_address: string }[] };

  // Without the camera's number, all copies of a recorder share one address, and the set keeps one
  // of each in the order of the list.
  const known = new Set(message.map(({ mac_address }) => mac_address.replace(/_\d+$/, '')));
  expect([...known]).toEqual([first, third].map((address) => address.replaceAll('-', '').toLowerCase()));
  const targets = await Promise.all([30, 130].map(async (s) => (await get('archiveTargets', { s })).body));
  expect(targets).toMatchObject([{ archiveTargets: [{ type: 6 }, { type: 1 }] }, { archiveTargets: [] }]);
});
