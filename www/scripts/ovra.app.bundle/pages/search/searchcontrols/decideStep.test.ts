/*
 * Checks what `decideStep` chooses, without a page, stores or a recorder. `find` builds what a
 * search has found from short texts of hours, `decide` puts it into an otherwise ordinary
 * situation and turns the step into text such as "jump 11 free", and the tables compare these
 * texts. Times are hours since a fixed midnight, so the results don't depend on when the tests
 * run.
 */
import { expect, test } from 'vitest';
import * as KZWEB2 from '../../../../api-v2';
import { ArchiveBlobTier, ArchiveMetadata } from '../../../libs/search/ArchiveMetadata';
import { inquire } from '../../../libs/search/Coverage';
import { Metadata } from '../../../libs/search/Metadata';
import { ArchiveCamera } from '../../../types/ArchiveCamera';
import { Camera } from '../../../types/Camera';
import { decideStep, type SearchSituation } from './decideStep';

const HOUR = 3_600_000;
const START = Date.UTC(2026, 2, 7);
/**
 * The inverse of `toHours`. The result is in milliseconds, so `at(11) - 999` is just under a
 * second before 11 o'clock.
 */
const at = (hours: number) => START + hours * HOUR;
const toHours = (time: number) => (time - START) / HOUR;

const gate = new KZWEB2.Server(new KZWEB2.Service('https://gate.example'), 'Gate', '1');
gate.macAddress = '00-1A';
const camera = new KZWEB2.Camera(gate, 1);

/**
 * Its id is the key under which `find` files the clips of the cloud.
 */
const copy = ArchiveCamera.fromCamera(camera, { id: 1 }) as ArchiveCamera;

/** Such as "9-10 11-12" in hours. */
const readSpans = (text: string) =>
  [...text.matchAll(/([\d.]+)-([\d.]+)( free)?/g)].map(([, start, end, isFree]) => ({
    start: new Date(at(Number(start))),
    end: new Date(at(Number(end))),
    isFree,
  }));

/**
 * What a camera has recorded, for motion unless told otherwise.
 *
 * @param cold what a cloud archive has of it in cold storage; `null` where that doesn't answer
 */
function find(recorded: string, cold: string | null = ''): Metadata {
  // "free" belongs only to the span right before it: in "11-11.1 11.5-11.8 free" the first span is
  // still one for motion.
  const stretches = readSpans(recorded).map(
    ({ start, end, isFree }) => new KZWEB2.MetadataItem(start, end, isFree ? 0 : 0x80),
  );
  const found = new KZWEB2.Metadata([new KZWEB2.MetadataInformation(camera, stretches)]);
  // Both `null` and an empty text give no clips. They differ in the inquiries below: with `null`
  // the camera is listed as one whose cloud answer is missing.
  const clips = readSpans(cold ?? '').map(({ start, end }) => ({
    start,
    end,
    type: 'none',
    clipId: `${start}`,
    blobTier: ArchiveBlobTier.ArchiveStorage,
  }));
  // What was searched is 8 to 12 whatever was recorded, so "7-9" is a recording that began before
  // the searched span.
  const span = { start: new Date(at(8)), end: new Date(at(12)) };
  return Metadata.fromSourceData(
    span.start,
    span.end,
    [new Camera(camera, [new Camera(copy)])],
    found,
    { [copy.id]: new ArchiveMetadata('', '', clips) },
    [inquire('recorder', span), inquire('cloud', span, cold === null ? [new Camera(copy)] : [])],
  );
}

type Situation = Partial<SearchSituation> & { recorded?: string };

/** From 8 to 12 o'clock, asked for at 20 o'clock, unless told otherwise. The step is described in hours. */
function decide({ recorded = '', ...situation }: Situation): string {
  // The situation is spread last, so a test replaces just the values it names. One that gives its
  // own `metadata` has no use for `recorded`.
  const step = decideStep({
    metadata: find(recorded),
    phase: 'looking',
    time: at(8),
    speed: 0,
    isDragging: false,
    searched: { start: at(8), end: at(12) },
    firstStart: at(8),
    askedAt: at(20),
    waited: 0,
    reach: 'everywhere',
    ...situation,
  });
  // Numbers are taken as times, in the order in which the step holds them: a start of 12 and an
  // end of 16 o'clock become "extend 12 16". `isFreeRun` is no number and is added as a word.
  const times = Object.values(step).flatMap((value) => (typeof value === 'number' ? toHours(value) : []));
  return [step.kind, ...times, ...('isFreeRun' in step && step.isFreeRun ? ['free'] : [])].join(' ');
}

// With nothing after the wanted time, playback starts five minutes before the end of the last
// recording, but not before that recording or the searched span begins. "9-10" gives 9:55.
// "9.95-10" lasts three minutes and is played whole. "7-8.05" would give a time shortly before 8,
// so it starts at 8.
test.each([
  { recorded: '8-12', time: 8, step: 'start 8' },
  { recorded: '7-9', time: 8.5, step: 'start 8.5' },
  { recorded: '9-10 11-12', time: 8, step: 'start 9' },
  { recorded: '9-10 11-12', time: 10.5, step: 'start 11' },
  { recorded: '8.5-9 9.95-10', time: 11, step: 'start 9.95' },
  // Nothing before 8 o'clock was searched.
  { recorded: '7-8.05', time: 10, step: 'start 8' },
  // The last minutes of a long one are nearer to what was asked for.
  { recorded: '9-10', time: 11, step: `start ${9 + 55 / 60}` },
  { recorded: '', time: 8, step: 'extend 12 16' },
])('a search for $time that has found "$recorded" goes on with: $step', ({ recorded, time, step }) => {
  expect(decide({ recorded, time: at(time) })).toBe(step);
});

// The limit is 36 hours to each side of 8 o'clock, in pieces of up to four hours. From 8 down to
// -28 takes nine steps, and from 12 up to 44 eight, together 17. Asked at 17 o'clock, the later
// side needs only two, of four hours and one. Asked at 12.01, just 36 seconds are left there,
// which are not searched.
test.each([
  { what: 'a day and a half to each side', askedAt: 1000, steps: 17, last: [-28, 44] },
  { what: 'up to the moment when it was asked for', askedAt: 17, steps: 11, last: [-28, 17] },
  { what: 'but for no rest of less than a minute', askedAt: 12.01, steps: 9, last: [-28, 12] },
])('without recordings a search is widened: $what', ({ askedAt, steps, last }) => {
  const searched = { start: at(8), end: at(12) };
  let count = 0;
  // The bound ends the loop should `giveUp` never come; the count would then be 50 and fail the
  // test.
  for (; count < 50; count++) {
    const [kind, start, end] = decide({ searched: { ...searched }, askedAt: at(askedAt) }).split(' ');
    if (kind === 'giveUp') break;
    expect(Number(end) - Number(start)).toBeLessThanOrEqual(4);
    // A step may widen either side, so each piece is merged into the span before the next
    // decision.
    searched.start = Math.min(searched.start, at(Number(start)));
    searched.end = Math.max(searched.end, at(Number(end)));
  }
  expect([count, toHours(searched.start), toHours(searched.end)]).toEqual([steps, ...last]);
});

// Cold video is stayed at, not played, unless the search looks for what is later: then 8-9 is
// skipped and playback starts at 9. For an event, the end of the searched span decides: at 12,
// where the answers end too, the search gives up, but at 13 it follows the recorder. In the last
// case nothing later can be searched, so playback starts at the last second before 12.
test.each<Partial<SearchSituation> & { what: string; metadata: Metadata; step: string }>([
  { what: 'cold video at the time', metadata: find('9-10', '8-9'), step: 'stay 8' },
  { what: 'cold video alone', metadata: find('', '9-10'), step: 'stay 9' },
  {
    what: 'cold video, and looks for what follows',
    metadata: find('9-10', '8-9'),
    reach: 'later',
    step: 'start 9',
  },
  { what: 'nothing yet in a cloud that is silent', metadata: find('', null), step: 'await' },
  { what: 'nothing around an event', metadata: find(''), reach: 'within', step: 'giveUp' },
  {
    what: 'nothing yet of an event',
    metadata: find(''),
    reach: 'within',
    searched: { start: at(8), end: at(13) },
    step: 'follow 8',
  },
  { what: 'an earlier part of a recording', metadata: find('6-12'), reach: 'earlier', step: 'start 8' },
  { what: 'nothing earlier', metadata: find('9-10'), reach: 'earlier', step: 'extend 4 8' },
  { what: 'nothing later', metadata: find('8-9'), time: at(10), reach: 'later', step: 'extend 12 16' },
  {
    what: 'nothing later up to now',
    metadata: find('8-12'),
    time: at(12) + 1,
    askedAt: at(12),
    reach: 'later',
    step: `start ${toHours(at(12) - 1000)}`,
  },
])('a search that has found $what goes on with: $step', ({ what, step, ...situation }) => {
  expect(decide(situation)).toBe(step);
});

test('while the recorder is silent, what the cloud has is played where it was asked for, and nothing else in its place', () => {
  const span = { start: new Date(at(8)), end: new Date(at(12)) };
  const item = new Camera(camera, [new Camera(copy)]);
  const clip = { start: new Date(at(9)), end: new Date(at(10)), type: 'none', clipId: 'a', blobTier: 1 };
  const archive = { [copy.id]: new ArchiveMetadata('', '', [clip]) };
  // The recorder is the one whose answer is missing here, hence also the `null` in place of its
  // metadata.
  const inquiries = [inquire('recorder', span, [item]), inquire('cloud', span)];
  const metadata = Metadata.fromSourceData(span.start, span.end, [item], null, archive, inquiries);
  expect(decide({ metadata, time: at(9.5) })).toBe('start 9.5');
  // The recorder may still have something at 8 o'clock, so the clip at 9 is not played instead.
  expect(decide({ metadata, time: at(8) })).toBe('await');
  expect(decide({ metadata, time: at(8), reach: 'later' })).toBe('start 9');
});

test.each([
  { what: 'begins', situation: { time: at(8) }, steps: ['await', 'start 9'] },
  {
    what: 'comes to a gap',
    situation: { time: at(10.5), phase: 'found', speed: 1 } as const,
    steps: ['none', 'jump 11'],
  },
])(
  'where the cloud is silent, playback that $what there leaves it some seconds to answer',
  ({ situation, steps }) => {
    const metadata = find('9-10 11-12', null);
    // The limit is ten seconds: at 9999 milliseconds the cloud is still waited for, and at 10,000
    // playback goes on with what is known.
    expect([9999, 10_000].map((waited) => decide({ ...situation, metadata, waited }))).toEqual(steps);
  },
);

// Both ends of a recording count as inside it, and a gap with less than a second left is not
// jumped. The pause at 11.9 comes six minutes after the last recording; up to ten seconds after an
// end, playback rests at the last picture instead, as the last test shows.
test.each<Situation & { when: string; step: string }>([
  { when: 'in a recording', time: at(9.5), step: 'none' },
  { when: 'at the last moment of a recording', time: at(10), step: 'none' },
  { when: 'in a gap', time: at(10.5), step: 'jump 11' },
  { when: 'in the last moment of a gap', time: at(11) - 999, step: 'none' },
  { when: 'in a gap before one of many pieces', time: at(11.2), step: 'jump 11.5 free' },
  { when: 'before all that was searched', time: at(7), step: 'jump 9' },
  { when: 'long after the last recording', time: at(11.9), step: 'pause' },
  { when: 'a little before the end of the last recording', time: at(11.8) - 500, step: 'none' },
  { when: 'in a gap, paused', time: at(10.5), speed: 0, step: 'none' },
  { when: 'in a gap, while the user drags', time: at(10.5), isDragging: true, step: 'none' },
  { when: 'while a wider span is being searched', time: at(10.5), phase: 'idle', step: 'none' },
  {
    when: 'before anything was played, while the user drags',
    phase: 'looking',
    isDragging: true,
    step: 'none',
  },
])('$when the next step is: $step', ({ when, step, ...situation }) => {
  const recorded = '9-10 11-11.1 11.5-11.8 free';
  expect(decide({ recorded, phase: 'found', speed: 1, ...situation })).toBe(step);
});

test('playback of an event follows the recorder, as far as was asked for', () => {
  const atEnd = { recorded: '9-12', phase: 'found', speed: 1, time: at(12), reach: 'within' } as const;
  // Worked out with the same arithmetic as in `decide`, so that the fractions match to the last
  // digit.
  const lastPicture = toHours(at(12) - 1000);
  // The search reaches to 13 o'clock but answers end at 12, so more may still come. With both at
  // 12, playback rests.
  expect(decide({ ...atEnd, searched: { start: at(8), end: at(13) } })).toBe(`follow ${lastPicture}`);
  expect(decide(atEnd)).toBe(`rest ${lastPicture}`);
});

// The earlier end counts: "9-13" goes on after 12, yet playback rests at 12, where the searched
// span ends.
test.each([
  { when: 'of the last recording', recorded: '9-10 11-11.5', end: 11.5 },
  { when: 'of what was searched', recorded: '9-13', end: 12 },
])('shortly before and after the end $when, playback rests at the last picture', ({ recorded, end }) => {
  const rest = `rest ${toHours(at(end) - 1000)}`;
  // A quarter of a second before the end is already close enough to rest, while the table above
  // plays on at half a second.
  for (const time of [at(end) - 250, at(end), at(end) + 10_000])
    expect(decide({ recorded, phase: 'found', speed: 1, time })).toBe(rest);
});
