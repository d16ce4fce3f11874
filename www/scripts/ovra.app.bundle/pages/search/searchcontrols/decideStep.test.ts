import { expect, test } from 'vitest';
import * as KZWEB2 from '../../../../api-v2';
import { Metadata } from '../../../libs/search/Metadata';
import { Camera } from '../../../types/Camera';
import { decideStep, type SearchSituation } from './decideStep';

const HOUR = 3_600_000;
const START = Date.UTC(2026, 2, 7);
const at = (hours: number) => START + hours * HOUR;
const toHours = (time: number) => (time - START) / HOUR;

const gate = new KZWEB2.Server(new KZWEB2.Service('https://gate.example'), 'Gate', '1');
const camera = new KZWEB2.Camera(gate, 1);

/** What a camera has recorded, such as "9-10 11-12 free" in hours. Without a word it was for motion. */
function find(recorded: string): Metadata {
  const stretches = [...recorded.matchAll(/([\d.]+)-([\d.]+)( free)?/g)].map(
    ([, start, end, isFree]) =>
      new KZWEB2.MetadataItem(new Date(at(Number(start))), new Date(at(Number(end))), isFree ? 0 : 0x80),
  );
  const found = new KZWEB2.Metadata([new KZWEB2.MetadataInformation(camera, stretches)]);
  return Metadata.fromSourceData(new Date(at(8)), new Date(at(12)), [new Camera(camera)], found);
}

type Situation = Partial<Omit<SearchSituation, 'metadata'>> & { recorded?: string };

/** From 8 to 12 o'clock, asked for at 20 o'clock, unless told otherwise. The step is described in hours. */
function decide({ recorded = '', ...situation }: Situation): string {
  const step = decideStep({
    metadata: find(recorded),
    phase: 'looking',
    time: at(8),
    speed: 0,
    isDragging: false,
    searched: { start: at(8), end: at(12) },
    firstStart: at(8),
    askedAt: at(20),
    ...situation,
  });
  const times = Object.values(step).flatMap((value) => (typeof value === 'number' ? toHours(value) : []));
  return [step.kind, ...times, ...('isFreeRun' in step && step.isFreeRun ? ['free'] : [])].join(' ');
}

test.each([
  { recorded: '8-12', time: 8, step: 'start 8' },
  { recorded: '7-9', time: 8.5, step: 'start 8.5' },
  { recorded: '9-10 11-12', time: 8, step: 'start 9' },
  { recorded: '9-10 11-12', time: 10.5, step: 'start 11' },
  { recorded: '8.5-9 9.5-10', time: 11, step: 'start 9.5' },
  // Nothing before 8 o'clock was searched.
  { recorded: '7-9', time: 10, step: 'start 8' },
  { recorded: '', time: 8, step: 'extend 12 16' },
])('a search for $time that has found "$recorded" goes on with: $step', ({ recorded, time, step }) => {
  expect(decide({ recorded, time: at(time) })).toBe(step);
});

test.each([
  { what: 'a day and a half to each side', askedAt: 1000, steps: 17, last: [-28, 44] },
  { what: 'up to the moment when it was asked for', askedAt: 17, steps: 11, last: [-28, 17] },
  { what: 'but for no rest of less than a minute', askedAt: 12.01, steps: 9, last: [-28, 12] },
])('without recordings a search is widened: $what', ({ askedAt, steps, last }) => {
  const searched = { start: at(8), end: at(12) };
  let count = 0;
  for (; count < 50; count++) {
    const [kind, start, end] = decide({ searched: { ...searched }, askedAt: at(askedAt) }).split(' ');
    if (kind === 'giveUp') break;
    expect(Number(end) - Number(start)).toBeLessThanOrEqual(4);
    searched.start = Math.min(searched.start, at(Number(start)));
    searched.end = Math.max(searched.end, at(Number(end)));
  }
  expect([count, toHours(searched.start), toHours(searched.end)]).toEqual([steps, ...last]);
});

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

test.each([
  { when: 'of the last recording', recorded: '9-10 11-11.5', end: 11.5 },
  { when: 'of what was searched', recorded: '9-13', end: 12 },
])('shortly before and after the end $when, playback rests at the last picture', ({ recorded, end }) => {
  const rest = `rest ${toHours(at(end) - 1000)}`;
  for (const time of [at(end) - 250, at(end), at(end) + 10_000])
    expect(decide({ recorded, phase: 'found', speed: 1, time })).toBe(rest);
});
