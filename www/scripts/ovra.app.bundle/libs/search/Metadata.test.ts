/*
 * Builds the `Metadata` model of a search from made-up recordings of a recorder and clips of a
 * cloud archive, and checks what it tells about single times. Times are minutes from a fixed date,
 * so that expected values can be read off the stretches. One camera, `copied`, has both a recorder
 * and a cloud copy, which brings the two sources together in one item. Lookups are compared with a
 * plain walk through all events; the other tests cover cold storage, places that haven't answered,
 * broken spans, and searches joined to each other.
 */
import { expect, test } from 'vitest';
import * as KZWEB2 from '../../../api-v2';
import { ArchiveCamera } from '../../types/ArchiveCamera';
import { AudioDevice } from '../../types/AudioDevice';
import { Camera } from '../../types/Camera';
import { ArchiveBlobTier, ArchiveMetadata } from './ArchiveMetadata';
import { type Inquiry, inquire } from './Coverage';
import { Metadata, MetadataTypes } from './Metadata';

const { metadataFlags, MetadataItem, MetadataInformation } = KZWEB2;
/**
 * Month 2 is March, so `minute(0)` is midnight UTC on 1 March 2024. Negative and fractional counts
 * work too: `minute(39.5)` is 00:39:30.
 */
const minute = (count: number) => new Date(Date.UTC(2024, 2, 1) + count * 60_000);

const recorder = new KZWEB2.Server(new KZWEB2.Service('https://gate.example/'), 'Gate', '1', false, '0x1');
recorder.macAddress = '00-1A';
const listCamera = (id: number) =>
  Object.assign(new KZWEB2.Camera(recorder, id, 0, `Camera ${id}`), { formats: ['jpeg'] });
const [gate, yard, dock] = [listCamera(1), listCamera(2), listCamera(3)];
const searched = [gate, yard, dock].map((camera) => new Camera(camera));

const copy = new Camera(
  new ArchiveCamera({
    id: '001a_1',
    name: 'Camera 1',
    key: searched[0]?.key ?? '',
    targetId: 7,
    server: 'Gate',
    serverKey: searched[0]?.serverKey ?? '',
    service: '',
    display: { gmtOffset: 0 },
    frameRate: 15,
  }),
);
/** The camera at the gate with its copies on two clouds, of which one is searched. */
const copied = new Camera(gate, [copy, copy]);

/** What the cloud has of it: clips of some minutes, with the reason and the tier of each. */
const archive = (clips: readonly [start: number, end: number, type: string, blobTier: number][]) => ({
  [copy.source.id]: new ArchiveMetadata(
    'https://cloud.example',
    'c-1',
    clips.map(([start, end, type, blobTier]) => ({
      start: minute(start),
      end: minute(end),
      type,
      clipId: `clip-${start}`,
      blobTier,
    })),
  ),
});

/** In minutes. */
type Stretch = [start: number, end: number, flag?: keyof typeof metadataFlags];

/**
 * A stretch without a flag counts as motion.
 */
const inform = <Input extends KZWEB2.Camera | KZWEB2.AudioDevice>(
  input: Input,
  stretches: readonly Stretch[],
) =>
  new MetadataInformation(
    input,
    stretches.map(([start, end, flag = 'motion']) => new MetadataItem(minute(start), minute(end), [flag])),
  );

/** Numbers below a limit that look random, and are the same in every run. */
function seededRandom(seed: number) {
  // The seed mustn't be 0, as every later state would then be 0 too.
  let state = seed;
  return (limit: number) => {
    // The product stays far below 2 ** 53, so it is exact. Seed 1 gives 48271 first, which is 11
    // for a limit of 20.
    state = (state * 48_271) % 2_147_483_647;
    return state % limit;
  };
}

/** Stretches that touch, overlap and repeat each other, and perhaps one that lies over all of them. */
function scatter(random: (limit: number) => number): Stretch[] {
  // Up to 19 stretches that start in minutes 0 to 59 and last 0 to 5 minutes. So few possible
  // values make equal starts, equal ends and events without any length likely, where the order of
  // ties matters.
  const stretches = Array.from({ length: random(20) }, (): Stretch => {
    const start = random(60);
    return [start, start + random(6), random(2) ? 'motion' : 'freeRun'];
  });
  // The long stretch goes in at a random place, or at the end when that place lies beyond it. It
  // covers the whole search, so a lookup can't stop at the first event that has already ended.
  return random(2) ? stretches : stretches.toSpliced(random(20), 0, [0, 70, 'freeRun']);
}

test('every question is answered as by a walk through all events', () => {
  for (let seed = 1; seed <= 60; seed++) {
    const random = seededRandom(seed);
    const recorded = new KZWEB2.Metadata([gate, yard, dock].map((camera) => inform(camera, scatter(random))));
    const model = Metadata.fromSourceData(minute(0), minute(70), searched, recorded);
    // Camera by camera, not by time. This is the order in which `eventsForTime` has to give its
    // events.
    const events = model.items.flatMap((item) => item.events);

    // From a minute before the span to a minute after it, so that times with nothing before or
    // after them are asked for too.
    for (let count = -1; count < 72; count++) {
      const time = minute(count);
      const covering = events.filter(({ start, end }) => start <= time && time <= end);
      const later = events.filter(({ start }) => start > time);
      // Without a later event this is Infinity, which no start equals, so `find` gives undefined,
      // as the model must. The latest end below works the same way with -Infinity.
      const next = Math.min(...later.map(({ start }) => start.getTime()));
      const earlier = events.filter(({ end }) => end < time);
      const last = Math.max(...earlier.map(({ end }) => end.getTime()));

      expect(model.eventsForTime(time)).toEqual(covering);
      expect(model.hasEventForTime(time)).toBe(covering.length > 0);
      // `toBe` asks for the very same object: of several events with the same start, the first
      // given counts. The next line holds the same for equal ends.
      expect(model.earliestEventAfter(time)).toBe(later.find(({ start }) => start.getTime() === next));
      expect(model.earliestEventBefore(time)).toBe(earlier.find(({ end }) => end.getTime() === last));
    }
  }
});

test('a camera has the clips of its copy from the searched span, and those in cold storage can be seen but not played', () => {
  const { motion, alarm, freeRun } = MetadataTypes;
  const recorded = new KZWEB2.Metadata([inform(gate, [[30, 31, 'alarm']])]);
  // The first clip ends just where the span begins, and the last begins where it ends. Both merely
  // touch the span, and are left out.
  const clips = archive([
    [-1, 0, 'motion', ArchiveBlobTier.HotStorage],
    [1, 2, 'alarm', ArchiveBlobTier.ArchiveStorage],
    [3, 4, 'none', ArchiveBlobTier.MovingHotFromArchive],
    [5, 6, 'motion', ArchiveBlobTier.ColdStorage],
    [60, 61, 'alarm', ArchiveBlobTier.ArchiveStorage],
  ]);
  const model = Metadata.fromSourceData(minute(0), minute(60), [copied], recorded, clips);

  const told = model.items[0]?.events.map(({ source, start, types, isAvailable }) => [
    source.key,
    start,
    types,
    isAvailable,
  ]);
  // The recorder's event comes first although it is the latest. A clip of type `none` becomes
  // `freeRun`, and `ColdStorage` counts as available, unlike the two archive tiers.
  expect(told).toEqual([
    [copied.key, minute(30), [alarm], true],
    [copy.key, minute(1), [alarm], false],
    [copy.key, minute(3), [freeRun], false],
    [copy.key, minute(5), [motion], true],
  ]);
  // Lookups for playing pass over what is in cold storage: after minute 0 they find minute 5, not
  // 1 or 3. `getTypesAt` still names the alarm at minute 1.
  expect([model.hasColdVideo, model.hasEventForTime(minute(1))]).toEqual([true, false]);
  expect(model.earliestEventAfter(minute(0))?.start).toEqual(minute(5));
  expect(model.getTypesAt(copied, minute(1))).toEqual([alarm]);
});

test('of a time it is told whether nothing was recorded, or whose answer is missing, until a late one joins the rest', () => {
  const recorded = new KZWEB2.Metadata([inform(gate, [[30, 40]])]);
  const clips = archive([[5, 6, 'none', ArchiveBlobTier.HotStorage]]);
  const cold = archive([[7, 8, 'none', ArchiveBlobTier.ArchiveStorage]]);
  const span = { start: minute(0), end: minute(60) };
  const items = [copied, new Camera(yard)];
  const build = (found: typeof clips | undefined, ...inquiries: Inquiry[]) =>
    Metadata.fromSourceData(minute(0), minute(60), items, recorded, found, inquiries);
  // One time for each situation: 5 lies in the hot clip, 7 in the cold one, 20 in neither, 35 in
  // the recorder's stretch, and 70 outside the span.
  const tell = (model: Metadata, camera?: Camera) =>
    [5, 7, 20, 35, 70].map((time) => model.getFinding(minute(time), camera));

  const asked = inquire('recorder', span);
  const silent = build(undefined, asked, inquire('cloud', span, [copy]));
  // At 35 the recording outweighs the cloud's silence. At 70 nobody was asked, so there is no
  // answer to wait for.
  const unanswered = ['notAnswered', 'notAnswered', 'notAnswered', 'playable', 'notSearched'];
  expect([tell(silent), tell(silent, copied), silent.coverage.isComplete()]).toEqual([
    unanswered,
    unanswered,
    false,
  ]);
  // The yard has no cloud copy, so the recorder's answer settles it. Even at 35 nothing was
  // recorded there, as that stretch belongs to the gate.
  expect(tell(silent, items[1])).toEqual([...Array(4).fill('nothingRecorded'), 'notSearched']);
  // The cloud wasn't asked at all. The recorders' `nothingRecorded` must not hide that, and so
  // ranks behind `notSearched`.
  expect(tell(build(undefined, asked))[0]).toBe('notSearched');
  const refusing = build(undefined, asked, inquire('cloud', span, [], [copy]));
  expect(tell(refusing)).toEqual(['refused', 'refused', 'refused', 'playable', 'notSearched']);
  // A span is known when all places of a camera have told of it. The cloud refuses for the gate,
  // which leaves nothing; the yard has just its recorder.
  expect(refusing.items.map((item) => refusing.getKnownSpans(item))).toEqual([[], [span]]);

  const late = [clips, cold].map((found) =>
    Metadata.fromSourceData(minute(0), minute(60), items, null, found, [inquire('cloud', span)]),
  );
  // Starts from the silent model and adds one answer after the other. The unanswered inquiry stays
  // in the coverage, but a later one for the same place and span makes it complete.
  const complete = late.reduce((known, model) => model.joinedTo(known), silent);
  expect([...tell(complete), complete.coverage.isComplete()]).toEqual([
    'playable',
    'inColdStorage',
    'nothingRecorded',
    'playable',
    'notSearched',
    true,
  ]);
});

test('what has no span is left out, and counts as neither recorded nor cold', () => {
  const broken = [
    new MetadataItem(null, minute(5)),
    new MetadataItem(minute(5), null),
    new MetadataItem(minute(5), minute(4)),
  ];
  const recorded = new KZWEB2.Metadata([new MetadataInformation(gate, broken)]);
  // The text of this clip can't be read, so its times are unknown and it falls outside the search.
  // It mustn't count as cold video either.
  const clips = {
    [copy.source.id]: ArchiveMetadata.fromSource('', '', [{ id: '1', blob_tier: 3, metadata: '{' }]),
  };
  const model = Metadata.fromSourceData(minute(0), minute(60), [copied], recorded, clips);
  expect([model.items[0]?.events, model.hasColdVideo]).toEqual([[], false]);
});

test('a view is known by its camera, though its number and that of a microphone are those of another one', () => {
  // The microphone has the yard's number and comes first in the list, so a search by number alone
  // would find it instead of the camera.
  const microphone = new AudioDevice(new KZWEB2.AudioDevice(recorder, yard.id));
  const view = Object.assign(new KZWEB2.Camera(recorder, yard.id), { sourceCamera: gate });
  const model = Metadata.fromSourceData(minute(0), minute(60), [microphone, ...searched]);
  expect(model.findItem(new Camera(view))?.source.name).toBe('Camera 1');
  expect(model.findItem(new Camera(yard))?.source.name).toBe('Camera 2');
});

test('a widened search keeps all events in order, and asks for each picture where its time was searched', () => {
  // The last argument of the recorder's metadata names the search, and turns up as `s=` in picture
  // addresses. This tells which search an address was built from.
  const search = (start: number, end: number, stretches: Stretch[], clipStart: number) => {
    const recorded = new KZWEB2.Metadata(
      [inform(gate, stretches)],
      [],
      minute(start),
      minute(end),
      `from${start}`,
    );
    const clips = archive([[clipStart, clipStart + 1, 'motion', ArchiveBlobTier.HotStorage]]);
    return Metadata.fromSourceData(minute(start), minute(end), [copied], recorded, clips);
  };
  const first = search(20, 40, [[25, 26]], 39.5);
  // The first search is widened to later times, then to earlier ones. The clip from 39.5 to 40.5
  // crosses minute 40, so two searches find it, and it must be listed once.
  const model = search(0, 20, [[5, 6]], 10).joinedTo(search(40, 60, [[45, 46]], 39.5).joinedTo(first));

  const starts = model.items[0]?.events.map(({ start }) => start);
  expect(starts).toEqual([5, 10, 25, 39.5, 45].map(minute));
  const addressAt = (camera: Camera, time: number) =>
    model.getFrameAddress(camera, minute(time), { width: 320, height: 180, quality: 5 });
  expect([5, 25, 45].map((time) => addressAt(copied, time)?.match(/s=(\w+)/)?.[1])).toEqual([
    'from0',
    'from20',
    'from40',
  ]);
  // At 39.5 there is only the cloud's clip. The recorder's camera therefore has no picture to
  // offer, while its copy leads to the cloud's address.
  expect(addressAt(copied, 39.5)).toBeUndefined();
  expect(addressAt(copy, 39.5)).toBe(
    'https://cloud.example/cameras/c-1/archives/snapshot?time=2024-03-01T00:39:30.000Z',
  );
});
