/*
 * Records the main thread of the phone client during four kinds of use and turns the recordings
 * into figures. Scrolling is done in several runs on both a small and a large list, because one
 * figure is a ratio of the two; typing, sorting and choosing are recorded once, on the large list.
 * Both visits must already show their list of cameras, as nothing here opens it.
 */
import { type Figure, medianOf } from '../Figure';
import { SPEED, type Visit } from './Visit';
import {
  findLongest,
  findSlowFrame,
  timeFrames,
  timeKeys,
  type Work,
  watchMainThread,
} from './watchMainThread';

/** A list of a hundred cameras has one more. */
const SCREENS = 7;
const RUNS = 3;

/**
 * Together 24 letters, so the median time of a letter rests on more than one word and on filters
 * of different length.
 */
const WORDS = ['staircase', 'workshop', 'library'];
/** Milliseconds from one letter to the next. */
const TYPING_PACE = 150;

/**
 * What the main thread does while the user scrolls, filters, sorts and chooses.
 * @param small shows a list of a hundred cameras
 */
export async function measureFrames(visit: Visit, small: Visit): Promise<Figure[]> {
  // Small and large take turns, so that a change in the load of the machine meets both.
  const runs: { large: Work; small: Work }[] = [];
  for (let run = 0; run < RUNS; run++)
    runs.push({ small: await scrollThrough(small), large: await scrollThrough(visit) });
  // Reads one number from each run and takes the middle one: 14, 15 and 30 give 15, so a single
  // disturbed run does not decide.
  const middle = (read: (run: (typeof runs)[number]) => number) => medianOf(runs.map(read));

  const { page, devTools } = visit;
  const watch = (act: () => Promise<void>) => watchMainThread(devTools, act);
  const typing = await watch(async () => {
    for (const word of WORDS) {
      await page.getByLabel('Filter', { exact: true }).click();
      await page.keyboard.type(word, { delay: TYPING_PACE });
      await page.getByRole('button', { name: 'Clear filter' }).click();
    }
  });
  // The three clicks share one recording, so the longest task found is the worst of them.
  const sorting = await watch(async () => {
    for (let order = 0; order < 3; order++) await page.getByRole('button', { name: 'Sort' }).click();
  });
  const choosing = await watch(async () => {
    // Ends with "All", which leaves the list unrestricted again.
    for (const selection of ['PTZ', 'All']) await choose(visit, selection);
  });

  const letters = timeKeys(typing);
  // Scrolling gives the median of the longest tasks of its runs, the others the longest task of
  // their single recording.
  const longest = Object.entries({
    scrolling: middle(({ large }) => findLongest(large)),
    typing: findLongest(typing),
    sorting: findLongest(sorting),
    choosing: findLongest(choosing),
  });
  const frames = middle(({ large }) => large.frames.length);
  const [large, hundred] = [
    middle(({ large }) => scriptsPerFrame(large)),
    middle(({ small }) => scriptsPerFrame(small)),
  ];
  return [
    {
      name: 'main-thread time of 95 of 100 frames while 5,000 cameras are scrolled',
      value: middle(({ large }) => findSlowFrame(timeFrames(large))),
      limit: 16,
      unit: 'ms',
      beside: `median ${middle(({ large }) => medianOf(timeFrames(large))).toFixed(1)} ms, ${frames} frames`,
    },
    {
      name: 'script time of such a frame, against a list of 100 cameras',
      value: large / hundred,
      limit: 1.5,
      unit: '×',
      beside: `${large.toFixed(1)} and ${hundred.toFixed(1)} ms`,
    },
    {
      name: 'main-thread time of a letter that is typed into the filter',
      value: medianOf(letters),
      limit: 16,
      unit: 'ms',
      beside: letters.map((time) => time.toFixed()).join(', '),
    },
    {
      name: 'longest task of scrolling, typing, sorting and choosing a selection',
      value: Math.max(...longest.map(([, time]) => time)),
      limit: 50,
      unit: 'ms',
      beside: longest.map(([name, time]) => `${name} ${time.toFixed()}`).join(', '),
    },
  ];
}

/** Scrolls down and up again. */
const scrollThrough = (visit: Visit): Promise<Work> =>
  watchMainThread(visit.devTools, async () => {
    await visit.scroll(SCREENS, SPEED);
    // A negative distance turns the direction around. The list is back where it began, so the next
    // run passes the same rows. Seven screens at three a second take about 2.3 seconds each way.
    await visit.scroll(-SCREENS, SPEED);
  });

/**
 * Divided by the frames, since two runs rarely draw the same number of them.
 */
const scriptsPerFrame = ({ scripts, frames }: Work) => scripts / frames.length;

async function choose({ page }: Visit, selection: string): Promise<void> {
  await page.getByRole('button', { name: 'Viewing' }).click();
  await page.getByRole('menuitemradio', { name: selection, exact: true }).click();
}
