import { setTimeout as sleep } from 'node:timers/promises';
import { sumBy } from 'es-toolkit';
import type { Display } from '../../test/node/engines/display';
import { waitFor } from '../../test/node/engines/waitFor';
import { begin } from '../begin';
import { medianOf } from '../Figure';
import { judgeMotion, type Motion } from './judgeMotion';
import type { Place, SentFrame, Sighting } from './Sighting';
import type { Stage } from './VideoPage';
import { watchScreen } from './watchScreen';

/** A page in any browser that draws on a display. */
export type ShownPage = {
  display: Display;
  goto(url: string): Promise<void>;
  evaluate<Result>(expression: string): Promise<Result>;
};

/** `fps` is what the cameras report, and `leastFps` what they send while nothing moves. */
export type Programme = { player: 'renderer' | 'jmuxer'; panels: number; fps: number; leastFps?: number };

/** `share` is in per cent of the frames, `delay` and `firstPicture` are milliseconds. Of several cameras they are the medians. */
export type Seen = Motion & { share: number; delay: number; firstPicture: number };

/** From when to when the frames count, in milliseconds since 1970. */
export type Span = { start: number; end: number };

/** Milliseconds that a browser is busy with a new page. */
const SETTLING_TIME = 1000;

/** Milliseconds that the last frames are given to come onto the screen. */
const GRACE = 2000;

/** Plays live H.264, lets `watch` pass the time once every camera has a picture, and tells what was seen in its span. */
export async function playCameras<Watched extends Span>(
  page: ShownPage,
  { pages, service }: Stage,
  { player, panels, fps, leastFps = fps }: Programme,
  watch: () => Promise<Watched>,
): Promise<Seen & Watched> {
  const query = new URLSearchParams({ service, panels: `${panels}`, fps: `${fps}` });
  await page.goto(`${pages}video/cameras.html?${query}`);
  const places = await waitFor('the page', () => page.evaluate<Place[]>('listPlaces()'));
  await sleep(SETTLING_TIME);

  const { sightings, stop } = watchScreen(page.display, places);
  try {
    const begunAt = await page.evaluate<number>(`play('${player}')`);
    await waitFor('a picture of every camera', () => sightings.every(({ length }) => length > 0));
    begin();
    const watched = await watch();
    await sleep(GRACE);
    const sent = await page.evaluate<SentFrame[][]>('listSentFrames()');
    const cameras = sent.map((frames, slot) => countFrames(frames, sightings[slot] ?? [], watched, leastFps));
    return {
      ...watched,
      share: (100 * sumBy(cameras, ({ delays }) => delays.length)) / sumBy(cameras, ({ due }) => due),
      delay: medianOf(cameras.flatMap(({ delays }) => delays)),
      firstPicture: medianOf(cameras.map(({ firstSeenAt }) => firstSeenAt)) - begunAt,
      longestStand: Math.max(...cameras.map((camera) => camera.longestStand)),
      stepsBack: sumBy(cameras, (camera) => camera.stepsBack),
    };
  } finally {
    stop();
  }
}

export async function passTime(seconds: number): Promise<Span> {
  const start = Date.now();
  await sleep(seconds * 1000);
  return { start, end: Date.now() };
}

/** Of one camera: how many frames were due in the span, the delay of each one that was shown, and how evenly they came. */
function countFrames(
  sent: readonly SentFrame[],
  sightings: readonly Sighting[],
  { start, end }: Span,
  fps: number,
) {
  const counts = ({ time }: SentFrame) => time >= start && time < end;
  const seen = sightings.flatMap(({ number, seenAt }) => {
    // The numbers come round again.
    const place = sent.findLastIndex((frame) => frame.number === number && frame.time <= seenAt);
    const frame = sent[place];
    return frame ? [{ frame, place, seenAt }] : [];
  });
  const shown = new Map(seen.toReversed().map(({ frame, seenAt }) => [frame, seenAt])); // the first time counts
  return {
    // A player without a connection is sent nothing, and misses those frames all the same.
    due: Math.max(sent.filter(counts).length, Math.floor(((end - start) * fps) / 1000) - 1),
    delays: [...shown].filter(([frame]) => counts(frame)).map(([{ time }, seenAt]) => seenAt - time),
    firstSeenAt: Math.min(...shown.values()),
    ...judgeMotion(
      sent,
      seen.filter(({ frame }) => counts(frame)),
    ),
  };
}
