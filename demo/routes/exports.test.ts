/*
 * Drives the `videoexport` route of a running demo service over HTTP. Each test begins an export
 * through `startExport`, then mostly moves the faked clock on and looks at the state or the files.
 * An export goes by the date, so minutes of packing pass in an instant, while the requests
 * themselves run in real time. The files that come back are opened and compared with what the
 * recorder was said to hold.
 */
import { unzipSync } from 'fflate';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { videoExportStatusTypes } from '../../www/scripts/api-v2/head/states';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { cameraIds } from '../site/depot/cameras';
import { readVideoFile } from '../testing/readVideoFile';
import { startService } from '../testing/startService';

const { pending, exporting, completed, failure } = videoExportStatusTypes;
const { aisle, reception, frontDoor, sideGate } = cameraIds;
const flags = 0;
const noon = Date.parse('2025-12-04T12:00:00Z');

// Only `Date` is faked, and it stands still until a test moves it; timers stay real. It starts at
// 12:15, so that the spans after noon which some tests ask for already lie in the past.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: noon + 15 * 60_000 }));
afterEach(() => void vi.useRealTimers());

type Asked = Record<string, string | number | readonly string[]>;

/** An export of the half hour before noon unless told otherwise, and ways to see how it does some milliseconds later. */
async function startExport(asked: Asked, { get }: Awaited<ReturnType<typeof startService>>) {
  const span = { start: '2025-12-04T11:30:00Z', end: '2025-12-04T12:00:00Z' };
  // `asked` is spread last, so that it can replace the start, the end or the format.
  const { body } = await get('videoexport', { s: 2, ...span, format: 'mp4', ...asked });
  const { export_id, filenames } = body as { export_id: string; filenames: string[] };
  const named = { export: export_id };
  // Each call counts from the one before, not from the start of the export: `after(2000)` followed
  // by `after(60_000)` looks at it when it is 62 seconds old.
  const after = async (milliseconds: number) => {
    vi.setSystemTime(Date.now() + milliseconds);
    const { body: state } = await get('videoexport', named);
    return state as object;
  };
  const download = () => get('videoexport', { ...named, action: 'download', file: 0 });
  return { after, download, filenames, named };
}

test('an export waits, gets on, can be fetched once it is complete, and is dropped after 15 minutes', async () => {
  const running = await startService();
  const { after, download } = await startExport({ camera: aisle }, running);
  expect(await after(0)).toMatchObject({ status: pending, progress: 0 });
  expect(await after(2000)).toMatchObject({ status: exporting, progress: 50 });
  expect((await download()).status).toBe(404);
  // The export is 14 minutes and 2 seconds old here and still kept. The next step makes it 15
  // minutes and 2 seconds, which is past its time.
  expect(await after(14 * 60_000)).toMatchObject({ status: completed, progress: 100 });
  expect(running.service.openExports()).toBe(1);
  // A question about a dropped export is refused in the body, whereas its download below gets a
  // 404.
  expect(await after(60_000)).toMatchObject({ success: false });
  expect((await download()).status).toBe(404);
  expect(running.service.openExports()).toBe(0);
});

test('by a switch, an export takes as long as a real one', async () => {
  const { after } = await startExport({ camera: aisle }, await startService({ hasSlowExports: true }));
  // Without the switch an export is half done after 2 seconds; with it, it is still busy after 2
  // minutes and complete after 4.
  expect(await after(2 * 60_000)).toMatchObject({ status: exporting });
  expect(await after(2 * 60_000)).toMatchObject({ status: completed });
});

test('a download is cut when its export is ended', async () => {
  const running = await startService();
  const { after, named } = await startExport({ camera: aisle }, running);
  // The export has to be complete first, since a download before that is refused and there would
  // be nothing to cut.
  await after(60_000);
  const address = `${running.service.url}${urls.videoexport}?export=${named.export}&action=download&file=0`;
  // `fetch` resolves as soon as the headers are in, so the export can be ended while the body is
  // still on its way. The loss shows only when the body is read.
  const download = await fetch(address);
  await running.get('videoexport', { ...named, action: 'finish' });
  await expect(download.arrayBuffer()).rejects.toThrow('terminated');
});

test.each<{ what: string; asked: Asked; failsAt?: number }>([
  { what: 'of a camera that has recorded nothing', asked: { camera: sideGate } },
  { what: 'of more than 4 GB', asked: { camera: frontDoor, start: '2025-12-01T12:00:00Z' } },
  { what: 'that a test lets fail', asked: { camera: aisle }, failsAt: 0.5 },
])('an export $what fails', async ({ asked, failsAt }) => {
  const running = await startService();
  const { after, download } = await startExport(asked, running);
  // `failsAt` is undefined in the first two rows, whose exports have to fail by what they ask for.
  // In the third it reaches an export that is already open.
  running.service.failExports(failsAt);
  expect(await after(60_000)).toMatchObject({ status: failure });
  expect((await download()).status).toBe(404);
});

test.each(['mp4', 'mov'])(
  'a %s file holds what was recorded, and lasts as long as the span',
  async (format) => {
    const running = await startService();
    // Pieces of 3 and 15 seconds in a span of 90, with gaps before, between and after them.
    const recorded = [
      { start: noon + 2000, end: noon + 5000, flags },
      { start: noon + 65_000, end: noon + 80_000, flags },
    ];
    running.service.setRecordings(2, { camera: aisle }, recorded);
    const span = { start: '2025-12-04T12:00:00Z', end: '2025-12-04T12:01:30Z' };
    const { after, download, filenames } = await startExport(
      { camera: aisle, ...span, format, name: 'Aisle 3/4' },
      running,
    );
    expect(filenames).toEqual([`Aisle 3-4.${format}`]);
    const { size } = (await after(60_000)) as { size: number };
    const { bytes } = await download();
    // The size in the state is an estimate, which may be up to 3 % off the real one.
    expect(Math.abs(bytes.length / size - 1)).toBeLessThan(0.03);

    const { duration, frames } = await readVideoFile(bytes);
    expect(duration).toBeCloseTo(90, 2);
    // The first frame is placed at 0 although it was taken 2 seconds later, so the gap at the
    // beginning shows a picture. Later frames lie at their true distance from noon.
    expect(frames[0]).toMatchObject({ place: 0, taken: noon + 2000, isKeyFrame: true });
    for (const { place, taken } of frames.slice(1)) expect(place).toBeCloseTo((taken - noon) / 1000, 2);
    // At 15 frames a second the pieces give 45 and 225 frames. Times are rounded up to whole
    // milliseconds: the second frame of the first piece is taken at noon + 2067, from 2066.67.
    const expected = recorded.flatMap(({ start, end }) =>
      Array.from({ length: ((end - start) / 1000) * 15 }, (_, index) =>
        Math.ceil(start + (index * 1000) / 15),
      ),
    );
    expect(frames.map(({ taken }) => taken)).toEqual(expected);
  },
);

test('a ZIP file has a video for each camera and a sound for each microphone', async () => {
  const running = await startService();
  const { body } = await running.get('audio', { s: 2 });
  const [microphone] = (body as { audio: { id: number; name: string; input: boolean }[] }).audio;
  const span = { start: '2025-12-04T12:00:00Z', end: '2025-12-04T12:00:20Z' };
  const { after, filenames, download } = await startExport(
    { camera: [`${frontDoor}`, `${reception}`], audio: `${microphone?.id}`, ...span, format: 'ps_zip' },
    running,
  );
  expect(filenames).toEqual(['Export.zip']);
  await after(60_000);
  const files = unzipSync(new Uint8Array((await download()).bytes));
  expect(Object.keys(files)).toEqual(['Front Door.mp4', 'Reception.mp4', `${microphone?.name}.wav`]);
  for (const name of ['Front Door.mp4', 'Reception.mp4']) {
    // The names were checked above, so the empty array only satisfies the compiler.
    const { duration } = await readVideoFile(files[name] ?? new Uint8Array());
    expect(duration).toBeCloseTo(20, 2);
  }
});

test('beside the video of a camera lies the sound of a microphone', async () => {
  const running = await startService();
  const { body } = await running.get('audio', { s: 2 });
  const [microphone] = (body as { audio: { id: number; name: string }[] }).audio;
  const span = { start: '2025-12-04T12:00:00Z', end: '2025-12-04T12:00:20Z' };
  const asked = { camera: frontDoor, audio: `${microphone?.id}`, ...span, format: 'mp4' };
  const { after, filenames, named } = await startExport(asked, running);
  expect(filenames).toEqual(['Export.mp4', `Export - ${microphone?.name}.wav`]);
  await after(60_000);
  // `download` from `startExport` fetches file 0, which is the video, so the sound is asked for by
  // its own index.
  const { bytes } = await running.get('videoexport', { ...named, action: 'download', file: 1 });
  // A WAV file begins with these four letters.
  expect(new TextDecoder().decode(bytes.slice(0, 4))).toBe('RIFF');
});
