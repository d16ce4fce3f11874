/*
 * Checks by table which stream a live panel and a search panel play. A live row becomes sources
 * through `toSource`, and `chooseOn` puts a fake phone on the row's network before it asks for the
 * best one, because the choice reads the network speed at that moment. The answer is compared by
 * name, which serves as the stream's address. Search rows need no network and compare the source
 * objects themselves.
 */
import type { Source } from '@brinmoor/renderer';
import { expect, onTestFinished, test } from 'vitest';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import * as KZWEB2 from '../../../api-v2';
import { CameraSourceTypes } from '../../types/CameraSourceTypes';
import { getBestLiveSource, getBestSearchSource } from './SourceSelection';

const server = new KZWEB2.Server(new KZWEB2.Service('http://gate.example/'), 'Gate', '1');
const fixed = new KZWEB2.Camera(server, 1);
/**
 * Must be a real `KZWEB2.Camera`: the choice tests `userdata` with `instanceof` before it reads
 * `ptz`, so a plain object would count as not steerable.
 */
const steered = Object.assign(new KZWEB2.Camera(server, 2), { ptz: true });

/**
 * What a row states wins over the defaults of `toSource`, even `src`. A row with its own `src`
 * must therefore repeat its name there.
 */
type Candidate = Partial<Source> & { name: string };

/** H.264 of 15 frames a second unless stated otherwise. The name is its address. */
const toSource = ({ name, ...others }: Candidate): Source => ({
  key: 'websocket-h264',
  type: 'video/x-kzws-H264',
  src: `ws://${name}`,
  fps: 15,
  quality: 10,
  userdata: fixed,
  ...others,
});

const JPEG = { type: 'video/x-kzws-JPEG', key: 'websocket-jpeg' } as const;
const HD = { width: 1280, height: 720 };
const FULL_HD = { width: 1920, height: 1080 };

const LARGE: Candidate = { name: 'large', ...FULL_HD };
const SMALL: Candidate = { name: 'small', ...HD };
const sizes = [LARGE, SMALL];
/**
 * Alike in size, type and frame rate, so that quality alone decides: the lower number wins, both
 * as the cheaper stream and in the order for a fast network.
 */
const qualities = [
  { name: 'native', ...HD, ...JPEG, quality: 10 },
  { name: 'chosen', ...HD, ...JPEG, quality: 6 },
];

/** The name of the stream that a panel plays. */
function chooseOn(network: string, candidates: Candidate[], width: number, height: number) {
  // Has to be configurable, or the property couldn't be deleted when the test ends and would stay
  // for the next one.
  Object.defineProperty(navigator, 'connection', { configurable: true, value: undefined });
  onTestFinished(() => void Reflect.deleteProperty(navigator, 'connection'));
  startFakePhone({ connection: { type: network } });
  return getBestLiveSource(candidates.map(toSource), width, height)?.src.replace(/^\w+:\/\//, '');
}

type Choice = {
  why: string;
  candidates: Candidate[];
  network: string;
  plays: string | undefined;
};

// The panel is 1600 × 900. Against a largest stream of 1920 × 1080 the scale is 0.833 × 0.9 =
// 0.75, so a stream must have 1440 × 810 to fill it, and 1280 × 720 is too small. In the row with
// `fps: 1`, that rate counts as 30; taken as it stands, it would make the large stream the cheaper
// one.
test.each<Choice>([
  { why: 'the one that fills it', candidates: sizes, network: '4g', plays: 'large' },
  { why: 'the cheapest one', candidates: sizes, network: '3g', plays: 'small' },
  { why: 'the cheapest one', candidates: sizes, network: '2g', plays: 'small' },
  { why: 'the cheapest one', candidates: sizes, network: 'odd', plays: 'small' },
  {
    why: 'the cheapest one, also when the large one does not tell its frame rate',
    candidates: [
      { ...LARGE, fps: 1 },
      { ...SMALL, fps: 30 },
    ],
    network: '2g',
    plays: 'small',
  },
  {
    why: 'of equally large ones the one with more pictures a second',
    candidates: [LARGE, { ...LARGE, name: 'smooth', fps: 60 }],
    network: '4g',
    plays: 'smooth',
  },
  { why: 'the quality that the user has chosen', candidates: qualities, network: '4g', plays: 'chosen' },
  { why: 'the quality that the user has chosen', candidates: qualities, network: '2g', plays: 'chosen' },
  {
    why: 'a camera that tells its size rather than one that is small',
    candidates: [{ name: 'unknown' }, SMALL],
    network: '4g',
    plays: 'small',
  },
  {
    why: 'of equals the one in the shape of the panel',
    candidates: [
      { name: 'tall', width: 720, height: 1280 },
      { name: 'wide', ...HD },
    ],
    network: '4g',
    plays: 'wide',
  },
  {
    why: 'of equals the first',
    candidates: [{ name: 'first', ...HD }, SMALL],
    network: '4g',
    plays: 'first',
  },
  {
    why: 'H.264 before any JPEG',
    candidates: [{ ...LARGE, ...JPEG }, SMALL],
    network: '4g',
    plays: 'small',
  },
  {
    why: 'a socket before polling',
    candidates: [
      { name: 'polled', ...FULL_HD, ...JPEG, src: 'http://polled' },
      { name: 'socket', ...HD, ...JPEG, src: 'wss://socket' },
    ],
    network: '4g',
    plays: 'socket',
  },
  {
    why: 'the largest stream of a camera that can be steered, also where it costs',
    candidates: [
      { name: 'child', ...FULL_HD, fps: 60 },
      ...sizes.map((each) => ({ ...each, userdata: steered })),
    ],
    network: '2g',
    plays: 'large',
  },
  {
    why: 'of equally large ones the smoothest',
    candidates: [SMALL, { ...SMALL, name: 'smooth', fps: 30 }].map((each) => ({
      ...each,
      userdata: steered,
    })),
    network: '2g',
    plays: 'smooth',
  },
  { why: 'nothing when there is nothing', candidates: [], network: '4g', plays: undefined },
])('on $network a live panel plays $why', ({ candidates, network, plays }) => {
  expect(chooseOn(network, candidates, 1600, 900)).toBe(plays);
});

// Needed are 1152 × 648 for the first panel and 1260 × 708.75 for the second, both within 1280 ×
// 720. The third is bound by its width, so its height of 3000 changes nothing. The last needs 3600
// × 2025, which neither stream has.
test.each([
  { why: 'the smallest stream that fills it', panel: [1280, 720], plays: 'small' },
  { why: 'one that fills it but for a few pixels', panel: [1400, 788], plays: 'small' },
  { why: 'one that fills what bars leave of it', panel: [1280, 3000], plays: 'small' },
  { why: 'the largest one, where none fills it', panel: [4000, 3000], plays: 'large' },
])('a panel of $panel pixels plays $why', ({ panel: [width = 0, height = 0], plays }) => {
  expect(chooseOn('4g', sizes, width, height)).toBe(plays);
});

const RECORDED = toSource({ name: 'recorder', ...JPEG, key: 'http-polling-jpeg' });
const SCALED = toSource({ name: 'scaled', ...JPEG, key: 'http-polling-transcoded-jpeg' });
const ARCHIVED = toSource({ name: 'cloud', key: 'cloud-drive-mp4', type: 'application/x-kzsv-MP4' });

// The place is settled first, by key, and falls back to all sources when the preferred one has
// none. Among those left the transcoded key wins even when it comes later, as `SCALED` does after
// `RECORDED`.
test.each([
  { preferred: CameraSourceTypes.nvr, sources: [ARCHIVED, RECORDED], plays: RECORDED },
  { preferred: CameraSourceTypes.cloudArchive, sources: [RECORDED, ARCHIVED], plays: ARCHIVED },
  { preferred: CameraSourceTypes.cloudArchive, sources: [RECORDED], plays: RECORDED },
  { preferred: CameraSourceTypes.nvr, sources: [ARCHIVED, RECORDED, SCALED], plays: SCALED },
  { preferred: CameraSourceTypes.nvr, sources: [], plays: undefined },
])('a search that prefers "$preferred" plays $plays.src', ({ preferred, sources, plays }) => {
  expect(getBestSearchSource(sources, preferred)).toBe(plays);
});
