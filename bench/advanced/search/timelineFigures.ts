/*
 * Measures how smoothly the timeline works with a week of events from 16 cameras. It fills the
 * recorder, holds back the pictures, runs one search, and then records main-thread times while the
 * pointer is dragged and the window is resized. Finally it compares the time from a search to its
 * drawn rows with that of the bare request. A script given to the search page counts the drawings
 * of the rows and notes the time of the last one, and both the drag and the comparison rely on it.
 */
import { range } from 'es-toolkit';
import type { Page } from 'playwright';
import { scatterStretches } from '../../../demo/scatterStretches';
import { begin } from '../../begin';
import { type Figure, medianOf } from '../../Figure';
import { findSlowFrame, timeFrames, watchMainThread } from '../../lists/watchMainThread';
import { ClientSite } from '../ClientSite';
import { PICTURES, type Searched, SearchPage, writeSearch } from './SearchPage';

const ROOM = 20;
const ROWS = 16;
const EVENTS = 100_000;
const WEEK = 7 * 24 * 3_600_000;

/** How often the pointer goes back and forth, and how many steps it takes each time. */
const DRAGS = 4;
const STEPS = 60;

const RUNS = 7;

/** Counts how often the rows are drawn, and tells when that was last. */
const WATCH_ROWS = `(() => {
  const { putImageData } = CanvasRenderingContext2D.prototype;
  globalThis.rows = { drawings: 0, drawnAt: 0 };
  CanvasRenderingContext2D.prototype.putImageData = function (...args) {
    putImageData.apply(this, args);
    if (this.canvas.id !== 'metadataContent') return;
    rows.drawings += 1;
    rows.drawnAt = performance.now();
  };
})()`;

/**
 * How smoothly a week with many events can be moved through. No pictures come meanwhile: a browser without a GPU copies sixteen
 * of them for each frame, which would cost more than all else.
 */
export const measureTimeline = (folder: string): Promise<Figure[]> =>
  ClientSite.use(folder, { recorders: ['testRoom'] }, async (site) => {
    const { demo } = site;
    // Whole seconds, so that both ends of the week fall on one.
    const end = Math.floor(Date.now() / 1000) * 1000;
    const searched = { start: end - WEEK, end };
    // Each camera gets 100,000 / 16 = 6250 of the events.
    for (const camera of range(1, ROWS + 1)) {
      demo.setRecordings(ROOM, { camera }, scatterStretches(camera, EVENTS / ROWS, searched.start, end));
    }
    // Comes before the search page is opened, so that no picture slips through.
    for (const requests of PICTURES) demo.hold(requests);
    const search = await SearchPage.open(site, WATCH_ROWS);
    await search.search(searched);
    begin();
    const { page } = search;
    const devTools = await page.context().newCDPSession(page);

    // The search has already drawn the rows, so only the difference belongs to the drag.
    const before = await page.evaluate<number>('rows.drawings');
    const dragged = timeFrames(await watchMainThread(devTools, () => dragPointer(search)));
    const drawings = (await page.evaluate<number>('rows.drawings')) - before;
    const resized = timeFrames(await watchMainThread(devTools, () => resizeWindow(page)));
    const { rows, bare } = await timeReplies(page, demo.url, searched);

    // The limit is the time of one frame at 60 per second. It is held against a slow frame rather
    // than the median, which would hide single jerks.
    const frames = (what: string, times: readonly number[]): Figure => ({
      name: `main-thread time of 99 of 100 frames while ${what} over ${EVENTS} events`,
      value: findSlowFrame(times, 99),
      limit: 16.7,
      unit: 'ms',
      beside: `median ${medianOf(times).toFixed(1)} ms, ${times.length} frames`,
    });
    return [
      frames('the pointer is dragged', dragged),
      frames('the window is resized', resized),
      { name: 'drawings of rows while the pointer is dragged', value: drawings, limit: 0, unit: '' },
      {
        name: 'time from the request to the drawn rows, against the bare request',
        value: rows / bare,
        limit: 1.3,
        unit: '×',
        beside: `${rows.toFixed()} and ${bare.toFixed()} ms`,
      },
    ];
  });

/**
 * Presses 10 pixels inside the left end of the rows and goes right and back twice, in 4 × 60 = 240
 * moves with the button held down throughout.
 */
async function dragPointer(search: SearchPage): Promise<void> {
  const { page } = search;
  const { left, top, width } = await search.findRows();
  await page.mouse.move(left + 10, top + 9);
  await page.mouse.down();
  for (let drag = 0; drag < DRAGS; drag++) {
    const to = drag % 2 === 0 ? left + width - 10 : left + 10;
    await page.mouse.move(to, top + 9, { steps: STEPS });
  }
  await page.keyboard.press('Escape');
  await page.mouse.up();
}

async function resizeWindow(page: Page): Promise<void> {
  const size = page.viewportSize();
  if (!size) throw new Error('The window has no size.');
  for (let step = 0; step < 2 * STEPS; step++) {
    // Narrows the window by 4 pixels a step and widens it again: 0 less at step 0, 240 less at
    // step 60, and 4 less at step 119.
    await page.setViewportSize({ ...size, width: size.width - 4 * (step < STEPS ? step : 2 * STEPS - step) });
    // Waits for a frame after each size, or several sizes could fall into one frame and fewer
    // would be measured.
    await page.evaluate('new Promise(requestAnimationFrame)');
  }
}

/** The same request by turns as the client makes it and alone, since the machine may do much else. */
async function timeReplies(page: Page, service: string, searched: Searched) {
  // Brings the library with which the bare request is made.
  await page.addScriptTag({ url: `${service}scripts/kzweb2.js` });
  const times = { rows: [] as number[], bare: [] as number[] };
  for (let run = 0; run < RUNS; run++) {
    // The rows may be drawn only after this subscriber has run, so it waits for the next frame.
    // What counts is the noted time of the drawing, so the wait itself adds nothing. Unsubscribing
    // keeps this run's handler out of the next one.
    times.rows.push(
      await page.evaluate<number>(`new Promise((resolve) => {
        const start = performance.now();
        ${writeSearch(searched)};
        KZ.subscribe('searchMetadataRetrieved', function onRetrieved() {
          KZ.unsubscribe('searchMetadataRetrieved', onRetrieved);
          requestAnimationFrame(() => resolve(rows.drawnAt - start));
        });
      })`),
    );
    // Asks for the same cameras and span with the session that the client already has. The time is
    // taken as soon as the reply is there, before the log-out, which therefore isn't part of it.
    times.bare.push(
      await page.evaluate<number>(`new Promise((resolve) => {
        const { server } = KZ.controller.state.serversInfo[0].instance;
        const own = new KZWEB2.Server(new KZWEB2.Service('${service}'), '', server.id, false, server.sessionId);
        const cameras = Array.from({ length: ${ROWS} }, (_, index) => new KZWEB2.Camera(own, index + 1));
        const start = performance.now();
        const onReply = ({ success, errorText }, metadata) => {
          if (!success) throw new Error(errorText);
          resolve(performance.now() - start);
          metadata.logout();
        };
        KZWEB2.getMetadata(onReply, cameras, new Date(${searched.start}), new Date(${searched.end}));
      })`),
    );
  }
  // Medians keep a single slow run from deciding the ratio.
  return { rows: medianOf(times.rows), bare: medianOf(times.bare) };
}
