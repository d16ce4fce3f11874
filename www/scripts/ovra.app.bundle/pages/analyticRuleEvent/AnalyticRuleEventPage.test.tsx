/*
 * Runs the event page in a browser against a demo recorder whose answers for the picture can be
 * held, released or set to a status. The first tests follow the picture through waiting, failure,
 * retry and loss of connection; the later ones check the rows and the names of people. openEvent
 * sets the active event before it renders, and its show function then swaps in another event on
 * the same mounted page.
 */
import { flushSync } from 'react-dom';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { addService } from '../../../../../test/browser/addService';
import { connectSite } from '../../../../../test/browser/connectedSite';
import { listRecorder, serverNamed } from '../../../../../test/browser/knownRecorders';
import { nextAction } from '../../../../../test/browser/nextAction';
import { playHabit } from '../../../../../test/browser/playHabit';
import { render } from '../../../../../test/browser/render';
import { connectToDemo } from '../../../../../test/browser/searchRecorder';
import { setHidden } from '../../../../../test/browser/setHidden';
import { passTime } from '../../../../../test/browser/stopClock';
import { emptyUnseenCanvases } from '../../../../../test/inside/habits/canvases';
import * as KZWEB2 from '../../../api-v2';
import AnalyticActions, { type AnalyticRuleEvent } from '../../actions/AnalyticActions';
import ApplicationActions from '../../actions/ApplicationActions';
import BookmarkingActions from '../../actions/BookmarkingActions';
import SearchActions from '../../actions/SearchActions';
import { AnalyticRuleEventPage } from './AnalyticRuleEventPage';

const PATH = 'searchsnapshot.web';
/**
 * Two minutes in milliseconds. The ages below are chosen around it: 5000 lies well within, WINDOW
 * - 1000 leaves about a second, and WINDOW * 2 is past it, so the picture is no longer waited for.
 */
const WINDOW = 120_000;

const find = (name: string) => page.getByRole('button', { name });
const status = page.getByRole('status');

const createRule = (server: KZWEB2.Server) =>
  new KZWEB2.AnalyticRule(server, 1, 1, null, 'Person in the yard');

/** Opens the page on an event that a camera has seen so many milliseconds ago, and of which there is no picture yet. */
async function openEvent(age: number, arrivedAt?: Date, status = 404) {
  ApplicationActions.resetAllData();
  const { demo, server, cameras } = await connectToDemo({ recorders: ['testRoom'] });
  // Reaches from four minutes ago to two minutes ahead. An event of age WINDOW * 2 still falls on
  // its start, because show reads the clock a little later.
  const recording = { start: Date.now() - 2 * WINDOW, end: Date.now() + WINDOW, flags: 0 };
  await demo.setRecordings(server.id, { camera: 1 }, [recording]); // else it has gaps
  await demo.answer(PATH, { status });
  // Returns the exact time that the event was given, so that a test can compare a search with it.
  const show = (milliseconds: number) => {
    const time = new Date(Date.now() - milliseconds);
    AnalyticActions.setActiveEvent({
      rule: createRule(server),
      metadata: [{ key: 'BoundingBox', value: 'POLYGON ((1000 1000, 3000 1000, 3000 3000, 1000 1000))' }],
      sourceType: KZWEB2.analyticRuleSourceType.camera,
      sourceId: cameras[0]?.id,
      time,
      arrivedAt,
    });
    return time;
  };
  const time = show(age);
  const { unmount } = renderPage();
  return { demo, time, show, unmount };
}

const renderPage = () =>
  render(
    <div style={{ height: 600 }}>
      <AnalyticRuleEventPage />
    </div>,
  );

test('the picture of a fresh event comes once its recorder has it, and opens the way to a search', async () => {
  const { demo, time } = await openEvent(5000);
  await expect.element(status).toHaveTextContent('Processing video');
  await expect.element(find('Search')).toHaveAttribute('aria-disabled', 'true');
  await expect.element(find('Try Again')).not.toBeInTheDocument();

  await demo.release(PATH);
  // The label also proves that the picture starts enlarged, since the button offers the other
  // view.
  await find('Show Whole Picture').click();
  await expect.element(find('Enlarge Object')).toBeVisible();
  // Listens before the click, as the action could otherwise be over before anybody waits for it.
  const search = nextAction(SearchActions.getSearch);
  await find('Search').click();
  // The search spans a minute, with the event in its middle.
  expect((await search).payload).toMatchObject({
    start: new Date(time.getTime() - 30_000),
    end: new Date(time.getTime() + 30_000),
  });
});

test('the picture is seen again where the browser has emptied its canvas unseen', async () => {
  playHabit(emptyUnseenCanvases);
  const { demo } = await openEvent(5000);
  await demo.release(PATH);
  await expect.element(find('Show Whole Picture')).toBeVisible();
  const look = () => document.querySelector('canvas')?.toDataURL();
  const before = look();
  setHidden(true);
  setHidden(false);
  // Reads the canvas at once, so the repaint has to be done by the time the page is visible again.
  // Comparing to a boolean keeps two long data URLs out of a failure message.
  expect(look() === before).toBe(true);
});

test('the picture of an event that was just told is awaited, also where its recorder’s clock is far behind', async () => {
  // By its own time the event is 180 seconds old and past the window; only arrivedAt, which is
  // now, can make the page wait for it.
  const { demo } = await openEvent(WINDOW * 1.5, new Date());
  await expect.element(status).toHaveTextContent('Processing video');
  await demo.release(PATH);
  await expect.element(find('Show Whole Picture')).toBeVisible();
});

test('a picture that never came can be asked for again, and makes room for that of another event at once', async () => {
  // Just these three are faked, so that two minutes needn't pass in earnest while promises and
  // rendering go on as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  // Registered at once, so the real clock returns even if an assertion below fails.
  onTestFinished(() => void vi.useRealTimers());
  const { demo, show, unmount } = await openEvent(WINDOW - 1000);
  await expect.element(status).toHaveTextContent('Processing video');
  // Moves the stopped clock on with each poll; otherwise the waits between the attempts would
  // never end.
  const readLater = () => {
    passTime(100);
    return status.element().textContent;
  };
  await expect.poll(readLater).toContain('Video not available');
  // The number of attempts depends on timing, so later counts are relative to this one.
  const { length } = await demo.requests(PATH);
  await demo.release(PATH);
  await find('Try Again').click();
  await expect.element(find('Show Whole Picture')).toBeVisible();

  await demo.hold(PATH);
  show(WINDOW * 2);
  await expect.element(status).toHaveTextContent('Loading frame');
  // The earlier picture had opened the search; that it is closed again shows that nothing is
  // carried over from one event to the next.
  await expect.element(find('Search')).toHaveAttribute('aria-disabled', 'true');
  // One request came from Try Again and one from the second event.
  await expect.poll(() => demo.requests(PATH)).toHaveLength(length + 2);
  unmount();
  // Leaving the page must abort the request that is still held, not just ignore its answer.
  await expect.poll(async () => (await demo.requests(PATH)).at(-1)?.isGivenUp).toBe(true);
});

test('a picture that was asked for in a dead spot comes once that is over, and one that doesn’t exist isn’t asked for again', async () => {
  const { demo, show } = await openEvent(WINDOW * 2, undefined, 500);
  // Each change is flushed by itself. React could otherwise batch the two, and the page would
  // never render the offline state.
  const passDeadSpot = () => {
    flushSync(() => ApplicationActions.setOfflineState(true));
    flushSync(() => ApplicationActions.setOfflineState(false));
  };
  await expect.element(status).toHaveTextContent('An error occurred');
  await demo.release(PATH);
  passDeadSpot();
  await expect.element(find('Show Whole Picture')).toBeVisible();
  await expect.element(find('Search')).not.toHaveAttribute('aria-disabled', 'true');

  await demo.hold(PATH);
  show(WINDOW * 3);
  const { length } = await demo.requests(PATH);
  await expect.poll(() => demo.requests(PATH)).toHaveLength(length + 1);
  passDeadSpot(); // the request hangs
  // The second request takes the place of the one that hung when the connection went.
  await expect.poll(() => demo.requests(PATH)).toHaveLength(length + 2);
  await demo.answer(PATH, { status: 404 });
  await demo.releaseOne(PATH);
  await expect.element(status).toHaveTextContent('Video not available');
  passDeadSpot();
  // Read at once rather than awaited: a needless further attempt could also end in this text, and
  // a waiting assertion would let it pass.
  expect(status.element().textContent).toContain('Video not available');
});

const LONG = 'long '.repeat(100).trim();

// The first row is the source, the others are label and value run together, as textContent gives
// them. The cases cover repeated kinds, markup that must stay plain text, a number as value, an
// empty value that is dropped, and a person whose key stands in for a missing name. Keys such as
// 'constructor' exist on every plain object, so they would slip through a lookup that doesn't ask
// for own properties.
test.each<{ title: string; event: Partial<AnalyticRuleEvent>; rows: string[] }>([
  {
    title: 'what the rule has found out',
    event: {
      metadata: [
        { key: 'ObjectType', value: 'Car' },
        { key: 'ObjectType', value: '<b>Van</b>' },
        { key: 'ObjectId', value: 7 },
        { key: 'AlertZone', value: LONG },
      ],
    },
    rows: ['Camera 2', 'Object TypeCar', 'Object Type<b>Van</b>', 'Object ID7', `Alert Zone${LONG}`],
  },
  {
    title: 'whom the camera has seen, if there is a case about them',
    event: {
      metadata: [
        { key: 'PersonKey', value: 'known' },
        { key: 'PersonKey', value: 'nameless' },
        { key: 'PersonKey', value: 'stranger' },
        { key: 'PersonKey', value: '' },
      ],
    },
    rows: ['Camera 2', 'PersonDamaged fence', 'Personnameless', 'Personstranger'],
  },
  {
    title: 'nothing of what it doesn’t know',
    event: { metadata: ['constructor', '__proto__', 'Speed'].map((key) => ({ key, value: 'x' })) },
    rows: ['Camera 2'],
  },
  { title: 'that the camera is gone', event: { sourceId: 99 }, rows: ['Source not found!'] },
  {
    title: 'which microphone has heard it',
    event: { sourceType: KZWEB2.analyticRuleSourceType.audio, sourceId: '1' },
    rows: ['Intercom'],
  },
])('the page tells $title', async ({ event, rows: [source, ...found] }) => {
  ApplicationActions.resetAllData();
  const { server } = listRecorder(addService('http://gate.example'));
  BookmarkingActions.fetchCasesSuccess(server, [
    new KZWEB2.Case([server], 'known', 'Damaged fence'),
    new KZWEB2.Case([server], 'nameless'),
  ]);
  // The event of the case is spread last and so overrides these defaults.
  AnalyticActions.setActiveEvent({
    rule: createRule(server),
    metadata: [],
    sourceType: KZWEB2.analyticRuleSourceType.camera,
    sourceId: 2,
    time: new Date(),
    ...event,
  });
  renderPage();

  const rows = page.getByRole('listitem');
  await expect.element(rows.first()).toHaveTextContent(source ?? '');
  const texts = rows.elements().map(({ textContent }) => textContent?.slice(1)); // without the glyph
  // Skips the source, checked above, and the time, which differs with each run. Comparing the
  // whole rest also catches rows that shouldn't be there.
  expect(texts.slice(2)).toEqual(found);
});

test('the page names people as their cases do now, also where somebody has made or renamed one since the start', async () => {
  const { demo } = await connectSite();
  const cases = [
    { guid: 'c1', name: 'Banned' },
    { guid: 'c2', name: 'Courier' },
  ];
  // Answered only after the site is connected, so the names have to come from a fetch that happens
  // later.
  await demo.answer(KZWEB2.urls.bookmarkCases, { body: { success: true, cases } });
  vi.advanceTimersByTime(5000);
  AnalyticActions.setActiveEvent({
    rule: createRule(serverNamed('North Gate')),
    metadata: cases.map(({ guid }) => ({ key: 'PersonKey', value: guid })),
    sourceType: KZWEB2.analyticRuleSourceType.camera,
    time: new Date(),
  });
  renderPage();
  await expect.element(page.getByText('Courier')).toBeVisible();
  await expect.element(page.getByText('Banned')).toBeVisible();
});
