/*
 * Drags the timeline of a search with sixteen cameras and checks which stills are asked for,
 * whether the right pictures are there once it rests, and how long they take. Frames carry their
 * number as bright and dark squares, so a picture can be checked against the time shown. One slow
 * drag gives the figures about requests, a hundred quick ones those about rests. Seeks on the
 * renderer's page then give the time to compare with. The service delays pictures equally for
 * both, and is released only after the last seek.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { groupBy, range } from 'es-toolkit';
import type { DemoService } from '../../demo/DemoService';
import { frameNumberAt, squaresOf } from '../../demo/frameNumbers';
import type { LoggedRequest } from '../../demo/steering';
import { waitFor } from '../../test/node/engines/waitFor';
import { FLAG_FREE_RUN } from '../../www/scripts/api-v2/head/metadataFlags';
import { type Figure, medianOf } from '../Figure';
import { Finger } from '../live/Finger';
import { playAlone } from '../live/playAlone';
import { readProbe } from '../start/Installation';
import type { Tab } from '../Tab';
import { PICTURES, SEARCHED, SearchTab } from './SearchTab';

const PANELS = 16;
const FRAME_RATE = 15;
const RESTS = 100;
const SEEKS = 10;

/** Milliseconds by which the web service delays each picture. */
const DELAY = 50;

/** Milliseconds that a request may take from the page to the web service. */
const ON_THE_WAY = 100;

/** Milliseconds after which pictures that aren't there never come. */
const ARRIVAL_TIME = 5000;

/** Milliseconds after which nothing may change any more. */
const RESTING_TIME = 200;

const MINUTE = 60_000;

/**
 * Two clocks are in use: `at` is compared with the times in the service's log of requests, while
 * `drawnAt` is compared with `performance.now()` of the page. `time` is the moment in the
 * recordings that the timeline showed.
 */
type Moments = { dragged: { at: number; time: number }[]; liftedAt: number; drawnAt: number };

/** What the panels show and ask for while the timeline is dragged, and once it rests. */
export async function measureScrubbing(
  application: string,
  pages: string,
  demo: DemoService,
): Promise<Figure[]> {
  // The recordings begin a minute before the searched span and go on for four hours after now,
  // without a gap, so each time that a drag can reach there has a picture.
  const end = Date.now();
  const start = end - SEARCHED;
  for (const camera of range(1, PANELS + 1))
    demo.setRecordings(20, { camera }, [
      { start: start - MINUTE, end: end + SEARCHED, flags: FLAG_FREE_RUN },
    ]);
  for (const requests of PICTURES) demo.delay(requests, DELAY);

  // The two parts use the same tab, one after the other: the properties are awaited in the order
  // in which they are written.
  const { asked, rests } = await SearchTab.use(application, demo, PANELS, async (search) => ({
    asked: await readRequests(search, demo),
    rests: await rest(search),
  }));
  const seeks = await timeSeeks(pages, demo, start);
  for (const requests of PICTURES) demo.release(requests);

  const [slow, rival] = [medianOf(rests.map(({ duration }) => duration)), medianOf(seeks)];
  return [
    ...asked,
    {
      name: `rests of ${PANELS} dragged panels in which every picture has the number of the time shown`,
      value: rests.filter(({ isRight }) => isRight).length,
      limit: RESTS,
      isLeast: true,
      unit: `of ${RESTS}`,
    },
    {
      name: "time from lifting the finger to the last picture, against a seek on the renderer's page",
      value: slow / rival,
      limit: 1.3,
      unit: '×',
      beside: `${slow.toFixed()} and ${rival.toFixed()} ms`,
    },
  ];
}

/** What is asked for during one slow drag. */
async function readRequests(search: SearchTab, demo: DemoService): Promise<Figure[]> {
  // The service's log and the page's are both emptied, so that they hold this drag alone.
  demo.forgetRequests();
  await search.tab.evaluate('moments.dragged.length = 0');
  // 600 pixels to the left at 200 a second: a drag of three seconds.
  await search.drag(-600, 200);
  const { dragged } = await search.tab.evaluate<Moments>('moments');
  const [from, to] = [dragged[0]?.at ?? Number.NaN, dragged.at(-1)?.at ?? Number.NaN];
  // Keeps requests that name a camera and a time and came between the first and the last noted
  // moment of the drag.
  const asked = demo.requests().filter(({ query, time }) => {
    const names = query.map(([name]) => name);
    return names.includes('camera') && names.includes('time') && from < time && time < to;
  });
  const byCamera = Object.values(groupBy(asked, (request) => `${read(request, 'camera')}`));
  // How long the timeline had already left the second that a request asks for. If it showed that
  // second until 150 and another from 200 on, a request at 230 is 30 ms old, and one at 180 is 0.
  // Seconds are compared, not milliseconds.
  const delays = asked.map((request) => {
    const wanted = Math.floor(Date.parse(read(request, 'time')) / 1000);
    const held = dragged.findLastIndex(
      ({ at, time }) => at <= request.time && Math.floor(time / 1000) === wanted,
    );
    // After the last noted moment nothing newer exists, so the age is 0. A second that was never
    // shown gives -1 above, and so counts from the first moment of the drag.
    return request.time - Math.min(request.time, dragged[held + 1]?.at ?? request.time);
  });
  const about = `${asked.length} requests`;
  return [
    {
      name: 'stills asked for at once for one panel',
      value: Math.max(...byCamera.map(countAtOnce)),
      limit: 1,
      unit: '',
      beside: about,
    },
    {
      name: `stills asked for at once for all ${PANELS}`,
      value: countAtOnce(asked),
      limit: 4,
      unit: '',
      beside: about,
    },
    {
      name: 'age of the time that a still is asked for',
      value: Math.max(...delays),
      limit: ON_THE_WAY,
      unit: 'ms',
      beside: about,
    },
  ];
}

const read = ({ query }: LoggedRequest, wanted: string) => query.find(([name]) => name === wanted)?.[1] ?? '';

/** How many of these requests were under way at the same time, at the most. */
const countAtOnce = (requests: readonly LoggedRequest[]): number =>
  Math.max(
    0,
    ...requests.map(
      ({ time }) =>
        requests.filter((other) => other.time <= time && (other.endedAt ?? Number.POSITIVE_INFINITY) > time)
          .length,
    ),
  );

/** Drags and waits, over and over. */
async function rest(search: SearchTab): Promise<{ isRight: boolean; duration: number }[]> {
  const rests: { isRight: boolean; duration: number }[] = [];
  // Even drags go 100 to 299 pixels to the left, odd ones 50 to 199 to the right: -100, 103, -174,
  // 59 and so on. The distances are computed, so each run makes the same ones.
  for (const drag of range(RESTS)) {
    // Mostly towards later times, else it would come to the start of the search.
    await search.drag(drag % 2 === 0 ? -100 - ((37 * drag) % 200) : 50 + ((53 * drag) % 150), 1500);
    const time = await search.readTime();
    const hasArrived = await waitForFrameOf(time, search.tab);
    // Read before the rest, so that a later drawing can't lengthen the duration.
    const { liftedAt, drawnAt } = await search.tab.evaluate<Moments>('moments');
    await sleep(RESTING_TIME);
    // The pictures are read a second time after the rest: one that was right and then gave way to
    // another counts as wrong.
    rests.push({
      isRight: hasArrived && (await showsFrameOf(time, search.tab)),
      duration: drawnAt - liftedAt,
    });
  }
  return rests;
}

/** The same cameras on the renderer's page, paused. */
async function timeSeeks(pages: string, demo: DemoService, start: number): Promise<number[]> {
  const span = { start: new Date(start).toISOString(), end: new Date(start + 60 * MINUTE).toISOString() };
  const query = new URLSearchParams({ service: demo.url, panels: `${PANELS}`, ...span });
  const probe = await readProbe('search/moments');
  return playAlone(`${pages}video/players.html?${query}`, probe, async (tab) => {
    // In playback the pictures would move on from the time sought, and their numbers would no
    // longer fit it.
    await new Finger(tab).tapButton('Pause');
    const durations: number[] = [];
    for (const seek of range(SEEKS)) {
      // Jumps of seven minutes that wrap within the hour, each 40 ms further into its second: seek
      // 8 goes to 56 minutes and 320 ms, seek 9 to 3 minutes and 360 ms.
      const time = start + ((7 * seek) % 60) * MINUTE + 40 * seek;
      // The clock is read inside the page, in the same script as the seek. So the way from here to
      // the browser isn't counted, and the value fits `drawnAt`.
      const begunAt = await tab.evaluate<number>(
        `(() => { const begunAt = performance.now(); seek(new Date(${time})); return begunAt; })()`,
      );
      await waitForFrameOf(time, tab);
      durations.push((await tab.evaluate<Moments>('moments')).drawnAt - begunAt);
      await sleep(RESTING_TIME);
    }
    return durations;
  });
}

/** Gives false when the right pictures don't come. */
const waitForFrameOf = (time: number, tab: Tab): Promise<boolean> =>
  waitFor('the frames', () => showsFrameOf(time, tab), ARRIVAL_TIME).catch(() => false);

async function showsFrameOf(time: number, tab: Tab): Promise<boolean> {
  // The reader is a text, put in brackets and called with the squares as JSON. It takes the pixel
  // in the middle of each square, and a green value over 127 is a one, the first square being the
  // highest bit: bright, dark, bright gives 5.
  const numbers = await tab.evaluate<number[]>(`(${readNumbers})(${JSON.stringify(squaresOf(0, WHOLE))})`);
  // The count is checked as well, since `every` is true for an empty list and would pass a page
  // whose panels aren't there yet.
  return numbers.length === PANELS && numbers.every((number) => number === frameNumberAt(time, FRAME_RATE));
}

/** So that squares come in parts of a picture. */
const WHOLE = { width: 1, height: 1 };

/** Runs inside the page, as a text: reads the number in the picture of each panel. */
const readNumbers = `(squares) =>
  [...document.querySelectorAll('canvas:not([role])')]
    .filter((canvas) => canvas.checkVisibility({ visibilityProperty: true }))
    .map((canvas) => {
      const context = new OffscreenCanvas(squares.length, 1).getContext('2d');
      squares.forEach(({ left, top, width, height }, index) => {
        const [x, y] = [(left + width / 2) * canvas.width, (top + height / 2) * canvas.height];
        context.drawImage(canvas, Math.floor(x), Math.floor(y), 1, 1, index, 0, 1, 1);
      });
      const { data } = context.getImageData(0, 0, squares.length, 1);
      return squares.reduce((number, _, index) => 2 * number + (data[4 * index + 1] > 127 ? 1 : 0), 0);
    })`;
