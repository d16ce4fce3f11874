import { describe, expect, test } from 'vitest';
import { LiveEdge } from './LiveEdge';
import { Remuxer } from './Remuxer';
import { readPictureSize } from './readPictureSize';
import { Timeline } from './Timeline';

const bytesOf = (hex: string) =>
  Uint8Array.from(hex.match(/\w\w/g) ?? [], (pair) => Number.parseInt(pair, 16));

const BASELINE = '6742c028d900780227e5c044000003000400000300783c60c920';
const HALF_LINES = '674d4015eca0583f60220000030002000003003c1e2c5b2c';

test.each([
  { kind: 'baseline, cropped', sps: BASELINE, width: 1920, height: 1080 },
  { kind: 'main', sps: HALF_LINES, width: 704, height: 240 },
  {
    kind: 'high, interlaced',
    sps: '67640028acd94078044fde0220000003002000000303c3e2c5b2c0',
    width: 1920,
    height: 1080,
  },
  { kind: '4:2:2', sps: '677a0016bcd940a42fe227c044000003000400000300783c58b658', width: 642, height: 362 },
  { kind: '4:4:4', sps: '67f40016919b281485fc21118088000003000800000300f078b16cb0', width: 641, height: 361 },
])('the parameters of a $kind stream tell a size of $width × $height', ({ sps, width, height }) => {
  expect(readPictureSize(bytesOf(sps))).toEqual({ width, height });
});

test('remuxing begins with a key frame that can be decoded, and tells of parameters only when they change', () => {
  const remuxer = new Remuxer(new Timeline(100));
  const [pps, key, dependent] = ['68cb83cb20', '65888400', '419a2400'];
  const outcomeOf = (...units: string[]) => {
    const data = bytesOf(units.map((unit, index) => (index % 2 ? '000001' : '00000001') + unit).join(''));
    const remuxed = remuxer.remux({ data, isIframe: false, flags: 0, time: new Date(0) }, 0);
    return remuxed ? (remuxed.init?.mediaType ?? 'frame') : 'dropped';
  };
  expect([
    outcomeOf(key),
    outcomeOf(BASELINE, pps),
    outcomeOf(dependent),
    outcomeOf(key),
    outcomeOf(dependent),
    outcomeOf(BASELINE, pps, key),
    outcomeOf(HALF_LINES, pps, key),
  ]).toEqual([
    'dropped',
    'dropped',
    'dropped',
    'video/mp4; codecs="avc1.42c028"',
    'frame',
    'frame',
    'video/mp4; codecs="avc1.4d4015"',
  ]);
});

describe('the media timeline', () => {
  test('has no gap whatever the times of the frames say, and keeps those beside it', () => {
    const timeline = new Timeline(1000 / 15);
    const times = [1000, 1067, 3_600_000, 3_600_000, 500, 567];
    const places = times.map((time) => timeline.add(time, false));
    expect(places.slice(1).map(({ position }) => position)).toEqual(
      places.slice(0, -1).map(({ position, duration }) => position + duration),
    );
    expect(places.filter(({ duration }) => duration < 40 || duration > 100)).toEqual([]);
    expect(places.map(({ position }) => timeline.timeAt(position + 1))).toEqual(times);
  });

  test.each([1000, 33])(
    'learns that frames are %i ms apart, although the camera said otherwise',
    (interval) => {
      const timeline = new Timeline(100);
      const places = Array.from({ length: 60 }, (_, frame) => timeline.add(frame * interval, false));
      expect((places.at(-1)?.duration ?? 0) / interval).toBeCloseTo(1, 1);
    },
  );

  test('is cut only at a key frame that has been played', () => {
    const timeline = new Timeline(100);
    for (let frame = 0; frame < 30; frame++) timeline.add(frame * 100, frame % 10 === 0);
    expect([990, 1990, 1995, 2500].map((played) => timeline.forgetBefore(played))).toEqual([
      undefined,
      1000,
      undefined,
      2000,
    ]);
  });
});

test.each([
  { reserve: 'a small one is kept', waits: [50, 60, 50, 60, 50], advice: [1, 1, 1, 1, 1] },
  {
    reserve: 'one that is needed now and then is kept',
    waits: [0, 300, 200, 10, 300, 200],
    advice: [1, 1, 1, 1, 1, 1],
  },
  {
    reserve: 'an unused one is played away',
    waits: [0, 300, 300, 300, 60, 30, 80],
    advice: [1, 1, 1, 1.1, 1.1, 1, 1],
  },
  { reserve: 'a long one is jumped over', waits: [0, 1500], advice: [1, 'jump'] },
])('of the reserves of a live stream, $reserve', ({ waits, advice }) => {
  const edge = new LiveEdge();
  expect(waits.map((wait, index) => edge.advise(wait, index * 600))).toEqual(advice);
});
