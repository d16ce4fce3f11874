/*
 * Checks the steps from a camera's message to MP4 without a video element. Most tests write
 * messages as hex units and send them through one Unpacker and one Sorter; the runs that come out
 * go on to a Timeline, and from there to a Remuxer where its output matters. The order of the
 * messages counts, since each step remembers what came before. Parameter sets are also read and
 * completed on their own, and the frame rate is measured from bare times.
 */
import { describe, expect, test } from 'vitest';
import { LONGEST_FRAME } from '../../tuning';
import { completeSps } from './completeSps';
import { FrameRate } from './FrameRate';
import { Remuxer } from './Remuxer';
import { readSps } from './readSps';
import { type Run, Sorter } from './Sorter';
import { Timeline } from './Timeline';
import { Unpacker } from './Unpacker';

/**
 * Takes two digits for each byte. An odd digit at the end would be dropped without an error, so a
 * sample must have an even number of them.
 */
const bytesOf = (hex: string) =>
  Uint8Array.from(hex.match(/\w\w/g) ?? [], (pair) => Number.parseInt(pair, 16));

const BASELINE = '6742c028d900780227e5c044000003000400000300783c60c920';
const NO_VUI = '6764000aacd9447a40';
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
  expect(readSps(bytesOf(sps)).size).toEqual({ width, height });
});

// A VUI that is cut short counts as missing: the first two cases must give the same bytes.
test.each([
  { kind: 'without a VUI', sps: NO_VUI, completed: '6764000aacd9447a100000bb8000007d00f0804258' },
  {
    kind: 'whose VUI is cut short',
    sps: '6764000aacd9447b01100000',
    completed: '6764000aacd9447a100000bb8000007d00f0804258',
  },
  {
    kind: 'that leave reordering open',
    sps: '6764100aacb88f60220000030002000003003c08',
    completed: '6764100aacb88f60220000177000000fa01e100870',
  },
  {
    kind: 'that allow reordering',
    sps: HALF_LINES,
    completed: '674d4015eca0583f60220000177000000fa01e2c5b2c',
  },
  {
    kind: 'that rule it out behind every other part',
    sps: '6764000dacb208f7fe000e000b6a0404034a0000030002000003003cc04003d08000f425259403c50a92',
    completed: '6764000dacb208f7fe000e000b6a0404034a0000177000000fa0c04003d08000f425259403c50a92',
  },
])('parameters $kind let a frame last until the next, and tell of reordering', ({ sps, completed }) => {
  // The depth of 0 is written only where the parameters tell none; a depth of their own stays as
  // it is.
  expect(completeSps(bytesOf(sps), 0)).toEqual(bytesOf(completed));
  // The timing is written in units of half a millisecond, and H.264 counts two of them for a
  // frame, so the interval reads back in whole milliseconds.
  expect(readSps(bytesOf(completed)).vui?.interval).toBe(LONGEST_FRAME);
});

/** The heads of slices, which are all that is read of them. */
const [PPS, IDR, DEPENDENT] = ['68ebe3cb22c0', '6588840047e47128', '419a246c457f123e'];

/** Gives a function that takes the units of one message, and gives the runs that are complete with it. */
function openStream() {
  // Both remember parameters and frames between messages, so each stream needs a pair of its own.
  const [unpacker, sorter] = [new Unpacker(), new Sorter()];
  return (units: readonly string[], { time = 0, isIframe = false } = {}): Run[] => {
    // Start codes of four and of three bytes take turns, so that splitting has to cope with both.
    const data = bytesOf(units.map((unit, index) => (index % 2 ? '000001' : '00000001') + unit).join(''));
    const frame = unpacker.unpack({ data, isIframe }, time);
    return frame ? sorter.sort(frame) : [];
  };
}

test('remuxing begins with a key frame that can be decoded, and tells of parameters only when they change', () => {
  const [receive, timeline, remuxer] = [openStream(), new Timeline(), new Remuxer()];
  const outcomeOf = (...units: string[]) =>
    receive(units).map((run) => remuxer.remux(timeline.add(run, 100), 0).init?.mediaType ?? 'frame');
  // The first three give nothing: a picture without parameters, parameters without a picture, and
  // a dependent frame before any key frame. The fourth can begin, as the parameters of the second
  // message were kept. The same parameters sent again bring no new init segment, but different
  // ones do. The codec's digits are bytes 1 to 3 of the set: 42, c0, 28.
  expect([
    outcomeOf(IDR),
    outcomeOf(BASELINE, PPS),
    outcomeOf(DEPENDENT),
    outcomeOf(IDR),
    outcomeOf(DEPENDENT),
    outcomeOf(BASELINE, PPS, IDR),
    outcomeOf(NO_VUI, PPS, IDR),
  ]).toEqual([
    [],
    [],
    [],
    ['video/mp4; codecs="avc1.42c028"'],
    ['frame'],
    ['frame'],
    ['video/mp4; codecs="avc1.64000a"'],
  ]);
});

test('of the key frames, a recovery point is offered to the browser only when nothing came before it', () => {
  const receive = openStream();
  const intra = '4188840047e47128';
  const runs = [DEPENDENT, DEPENDENT, intra, IDR].flatMap((slice) =>
    receive([BASELINE, PPS, slice], { isIframe: true }),
  );
  // All four come marked as key frames. The first is an entry because nothing has begun yet; the
  // second isn't, as its slice is not intra; the third is intra and the last an IDR frame.
  expect(runs.map(({ frames }) => frames[0]?.isEntry)).toEqual([true, false, true, true]);
});

test('the decoder gets the completed parameters in both places', () => {
  const [run] = openStream()([NO_VUI, PPS, IDR]);
  const { init, media } = new Remuxer().remux(run ? new Timeline().add(run, 100) : [], 0);
  const completed = completeSps(bytesOf(NO_VUI), 0).join();
  expect(init?.segment.join()).toContain(completed);
  expect(media.join()).toContain(completed);
});

describe('the order of showing', () => {
  const pyramid = [
    IDR,
    DEPENDENT,
    '419e4278843f6b41',
    '019e6174429f79c0',
    '019e636a429f79c1',
    '419a6849a8416899',
  ];

  test.each([
    {
      stream: 'that leaves it open and keeps it',
      sps: NO_VUI,
      slices: [IDR, DEPENDENT, '419a6849a8416899'],
      runs: ['0 by 0', '0', '0'],
    },
    {
      stream: 'that says that it reorders',
      sps: '6764000aacd9447b0110000003001000000301e0f1225960',
      slices: pyramid,
      runs: ['0 by 2', '3 1 0 2'],
    },
    {
      stream: 'that turns out to reorder',
      sps: NO_VUI,
      slices: pyramid,
      runs: ['0 by 0', '0', '0 by 4', '3 1 0 2'],
    },
    {
      stream: 'whose count goes round',
      sps: '6764000aace411ec0440000003004000000783c4894480',
      slices: ['65888405fff1dd0f', '419a8127843c994c', '019ebda90a7f79c0', '419aa927843c994c'],
      runs: ['0 by 1', '1 0'],
    },
    {
      stream: 'that begins within a group of pictures, whose others are left out',
      sps: NO_VUI,
      slices: pyramid.slice(1),
      runs: ['0 by 0', '0 by 4'],
    },
  ])('is found in a stream $stream, and by how many frames it differs', ({ sps, slices, runs }) => {
    const receive = openStream();
    // Frames stand in the order of decoding, each as its turn to be shown. With 100 ms a frame, "3
    // 1 0 2" would lie 300, 100, 0 and 200 ms after the end of the timeline. A key frame also
    // tells the depth.
    const describeRun = ({ frames, depth }: Run) =>
      frames.map(({ turn, isKey }) => (isKey ? `${turn} by ${depth}` : turn)).join(' ');
    // Only the first message is marked as a key frame and has parameters. A second "by" in a
    // stream is therefore that frame given again, with the depth found since.
    const received = slices.flatMap((slice, index) =>
      receive(index === 0 ? [sps, PPS, slice] : [slice], { isIframe: index === 0 }),
    );
    expect(received.map(describeRun)).toEqual(runs);
  });
});

test('the media timeline is cut only at an IDR frame that has been played, and keeps the times beside it', () => {
  const [receive, timeline] = [openStream(), new Timeline()];
  for (let frame = 0; frame < 30; frame++) {
    const units = [BASELINE, PPS, frame % 10 === 0 ? IDR : DEPENDENT];
    for (const run of receive(units, { time: 7 * frame, isIframe: frame % 5 === 0 })) timeline.add(run, 100);
  }
  // Frames lie at 0 to 2900, with IDR frames at 0, 1000 and 2000; the key frames at 500 and 1500
  // are no place to cut. Each call works on what the last one left: 990 finds only the first
  // entry, 1990 cuts at 1000, 1995 finds that one first again, and 2600 cuts at 2000.
  const cuts = [990, 1990, 1995, 2600].map((played) => timeline.forgetBefore(played));
  expect(cuts).toEqual([undefined, 1000, undefined, 2000]);
  // Position 2650 is within frame 26, which lies at 2600 but was taken at 182.
  expect(timeline.frameAt(2650)?.time).toBe(7 * 26);
});

// The first frame ends at 100. An element that stands there leaves the end alone; one at 2900
// moves it to 2900 plus the live edge's margin, which 2945 takes to be 45 ms.
test.each([
  { element: 'waits at the end', played: 100, position: 100 },
  { element: 'has run on, as WebKitGTK does', played: 2900, position: 2945 },
])(
  'the next frame follows without a gap, or where it can still be seen when the element $element',
  ({ played, position }) => {
    const [receive, timeline] = [openStream(), new Timeline()];
    const add = () => receive([BASELINE, PPS, IDR]).flatMap((run) => timeline.add(run, 100));
    add();
    timeline.catchUpWith(played);
    expect(add()).toMatchObject([{ position }]);
  },
);

test.each([
  { from: 200, to: 67 },
  { from: 67, to: 200 },
])(
  'a camera that sends a frame every $to ms after one every $from ms is believed at the third',
  ({ from, to }) => {
    const rate = new FrameRate(from);
    for (const time of [0, from, 2 * from]) rate.note(time);
    // For 200 to 67 the times are 0, 200, 400, then 467, 534 and 601. The interval is looked at
    // only after the last.
    for (const frame of [1, 2, 3]) rate.note(2 * from + frame * to);
    expect(rate.interval).toBe(to);
  },
);

// Adding 0.9 ends the first second early: the frames at 0 and 50 read 0, but the twenty from 100
// to 1050 read 1000. The clock that is set leaps an hour ahead between two frames.
test.each<{ clock: string; interval: number; timeOf: (time: number) => number }>([
  { clock: 'that is exact', interval: 180, timeOf: (time) => time },
  { clock: 'that is exact', interval: 33, timeOf: (time) => time },
  { clock: 'of whole seconds', interval: 50, timeOf: (time) => 1000 * Math.floor(0.9 + time / 1000) },
  { clock: 'that is set', interval: 100, timeOf: (time) => (time < 3000 ? time : time + 3_600_000) },
])(
  'a clock $clock tells that frames are $interval ms apart, whatever the camera said',
  ({ interval, timeOf }) => {
    const rate = new FrameRate(100);
    for (let frame = 0; frame < 60; frame++) rate.note(timeOf(frame * interval));
    // One decimal allows a difference below 0.05, so 100 ms may come out as anything between 95
    // and 105.
    expect(rate.interval / interval).toBeCloseTo(1, 1);
  },
);

test('a pause of a camera whose clock counts whole seconds leaves its frame rate as it is', () => {
  const rate = new FrameRate(100);
  for (let time = 0; time < 9100; time += 100) {
    // No frame comes from 3300 to 7600. The three before the pause read 3000 and the three after
    // it 7000, so neither count is a full second of frames.
    if (time < 3300 || time > 7600) rate.note(time - (time % 1000));
    // This is checked at every step, during the pause too, so that not even a passing change goes
    // unseen.
    expect(rate.interval).toBe(100);
  }
});
