/*
 * Compares the renderer's page with a bare loop that plays the same cameras, then has live H.264
 * measured against jmuxer. `compare` is the core of the first part: it runs one callback on both
 * pages in turn, each time in a new browser, and returns the pairs. The measuring functions differ
 * in what their callback reads and in how they reduce the pairs, by quotient, by difference or
 * from the players alone.
 */
import { type Figure, medianOf } from '../Figure';
import type { Tell } from '../runSections';
import { measureAgainstJMuxer } from './jmuxerFigures';
import { type Contestant, type Stage, VideoPage } from './VideoPage';
import { withStage } from './withStage';

export async function measureVideoFigures(tell: Tell, pages: string): Promise<void> {
  // Awaited first, because browsers of both comparisons at once would distort each other's
  // processor time and delays.
  await measureAgainstBareLoop(tell, pages);
  await tell(measureAgainstJMuxer(pages));
}

/** The two take turns, so that a busy moment hits both. */
const measureAgainstBareLoop = (tell: Tell, pages: string): Promise<void> =>
  withStage(pages, async (stage) => {
    await tell(measureSixteen(stage, 'websocket-jpeg'));
    await tell(measureSixteen(stage, 'http-polling-jpeg'));
    await tell(measureH264(stage));
    await tell(measureSeek(stage));
  });

/**
 * An odd number, so that the median is the result of one run and not a mean of two.
 */
const RUNS = 5;

async function compare<Result>(
  stage: Stage,
  fields: Record<string, string>,
  measure: (page: VideoPage) => Promise<Result>,
): Promise<Record<Contestant, Result>[]> {
  const runs = [];
  for (let run = 0; run < RUNS; run++) {
    const players = await VideoPage.use(stage, 'players', fields, measure);
    runs.push({ players, bare: await VideoPage.use(stage, 'bare', fields, measure) });
  }
  return runs;
}

async function measureSixteen(stage: Stage, kind: string): Promise<Figure[]> {
  const runs = await compare(stage, { panels: '16', kind }, async (page) => {
    // The result is dropped: `watch` takes the frames anew at its start, so the six seconds that
    // follow count by themselves.
    await page.watch(3); // the browser is still starting
    return page.watch(6);
  });
  return [
    {
      name: `frames of sixteen cameras, ${kind}, against the bare loop`,
      value: 100 * medianOf(runs.map(({ players, bare }) => players.frames / bare.frames)),
      limit: 95,
      isLeast: true,
      unit: '%',
    },
    {
      name: `processor time of sixteen cameras, ${kind}, against the bare loop`,
      value: medianOf(runs.map(({ players, bare }) => players.processorTime / bare.processorTime)),
      limit: 1.2,
      unit: '×',
    },
  ];
}

/**
 * The first picture is compared by difference, since what matters is the wait that the players
 * add: 350 ms against 280 make 70, whereas a quotient would grow with a fast bare loop.
 */
async function measureH264(stage: Stage): Promise<Figure[]> {
  const runs = await compare(stage, { panels: '1', kind: 'websocket-h264' }, async (page) => ({
    firstFrame: await page.timeFirstFrame(),
    ...(await page.watch(3)),
  }));
  return [
    {
      name: 'first H.264 picture, later than that of the bare loop',
      value: medianOf(runs.map(({ players, bare }) => players.firstFrame - bare.firstFrame)),
      limit: 100,
      unit: 'ms',
    },
    {
      name: 'delay of one H.264 camera in its first seconds',
      value: medianOf(runs.map(({ players }) => players.medianDelay)),
      limit: 150,
      unit: 'ms',
    },
  ];
}

/**
 * The `?.` lets the same script run on a page that has no such button.
 */
const PRESS_PAUSE =
  "[...document.querySelectorAll('button')].find((button) => button.textContent === 'Pause')?.click()";
const SEEKS = 40;
const HOUR = 3_600_000;

async function measureSeek(stage: Stage): Promise<Figure> {
  // Five minutes without a gap. Each seek goes to a frame of its own: the web service keeps those that it has drawn.
  const start = (Math.floor(Date.now() / HOUR) - 1) * HOUR;
  // The range opens the last full hour, so it is wholly in the past: at 14:20 UTC it runs from
  // 13:00 to 13:05.
  const range = { start: new Date(start).toISOString(), end: new Date(start + HOUR / 12).toISOString() };
  // Counts on through all runs and both pages, since a counter for each page would repeat frames.
  // Five runs of two pages with 40 seeks make 400; the last goes to 10,000 + 500 × 399 = 209,500
  // ms, within the 300,000 of the range. More runs or seeks must still fit.
  let seeks = 0;
  const runs = await compare(stage, { panels: '1', kind: 'http-polling-jpeg', ...range }, async (page) => {
    await page.evaluate(PRESS_PAUSE);
    await page.watch(1);
    const times = [];
    for (let seek = 0; seek < SEEKS; seek++) times.push(await page.timeSeek(start + 10_000 + 500 * seeks++));
    return medianOf(times);
  });
  return {
    name: 'seek in recorded video, against fetching and drawing its one frame',
    value: medianOf(runs.map(({ players, bare }) => players / bare)),
    limit: 1.2,
    unit: '×',
  };
}
