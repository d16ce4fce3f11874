/*
 * Runs the widgets of the search bar in a real page on one shared bus. A test fills fields and
 * clicks, or publishes what other parts of the program would, and then checks the recorded
 * messages and what the page shows. A recorded message is its name followed by its arguments, so
 * in 'retrieveSearchMetadata' index 4 is the start, 5 the end, 6 whether the recorder's clock is
 * meant, and 7 whether the search keeps its moment. Fields and choices outlive a test, so each
 * test starts from what the last one left.
 */
import '../../../../css/advanced/search.css';
import { Clock, deviceClock } from '@brinmoor/recordings';
import { render } from 'lit-html';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { setTimeZone } from '../../../../../test/browser/setTimeZone';
import type * as KZWEB2 from '../../../api-v2';
import { AudioDevice } from '../../../api-v2/video/AudioDevice';
import { addSystem } from '../../address/testing/addSystem';
import { record } from '../../address/testing/record';
import { publish } from '../../core/bus';
import { userTimeZoneOffset } from '../../core/dates';
import type { SystemRecord } from '../../core/records';
import { mode, playState, searchMode } from '../../core/types';
import { StateManager } from '../../systems/StateManager';
import { tellSearched } from '../../systems/testing/tellSearched';
import { searchFrame } from '../searchFrame';
import { SearchBar } from './SearchBar';
import { SearchSelector } from './SearchSelector';

// The widgets live as long as the page, so all tests share them.
const node = document.createElement('div');
node.id = 'SearchBar';
node.style.width = '1200px';
document.body.append(node);
new StateManager();
publish('modeChange', mode.search);
// The frame has to be there before the widgets. The selector puts detached elements in place of
// those it can't find, and would then never hear the fields on the page.
render(searchFrame(), node);
new SearchBar({ node });
// This span differs from the last hours, so it counts as chosen, and the fields don't move on with
// the time during the tests.
new SearchSelector({ node, initialStart: new Date(0), initialEnd: new Date() });

const MINUTE = 60_000;
const searchButton = page.getByRole('button', { name: 'Search', exact: true });
const quickExport = page.getByRole('button', { name: 'Quick Export' });

// The mode is shared as well, and the test of the microphone leaves it at thumbnails, where audio
// alone can't be searched.
beforeEach(() => publish('searchModeChange', searchMode.timeline));

/** Fills the fields with two times of a day. */
async function setSpan(start: string, end: string, date = '2026-03-01'): Promise<void> {
  for (const [name, time] of [
    ['Start', start],
    ['End', end],
  ] as const) {
    await page.getByLabelText(`${name} date`).fill(date);
    await page.getByLabelText(`${name} time`).fill(time);
  }
}

/** A loaded system whose first camera is chosen. One may tell no time zone. */
function choose(offset: number | 'untold' = userTimeZoneOffset()): SystemRecord & { camera: KZWEB2.Camera } {
  const system = addSystem('1', { cameras: [1] });
  const [camera] = system.cameras;
  if (!camera) throw new Error('The system has no camera.');
  // The offset has to be set before the two messages below, since the selector compares it with
  // the browser's offset when it hears them.
  if (offset !== 'untold') Object.assign(system.server, { gmtOffset: offset, osd: true });
  publish('loadedServersChanged', [system]);
  publish('searchInputsSelected', [camera], []);
  // Empties the choice again, because the next test may count on a bar without inputs.
  onTestFinished(() => publish('searchInputsSelected', [], []));
  return Object.assign(system, { camera });
}

test.each([
  { what: 'as it is', start: '10:00', end: '12:00', from: '10:00', to: '12:00' },
  { what: 'with five minutes at least', start: '11:59', end: '12:00', from: '11:55', to: '12:00' },
])('a span is searched $what', async ({ start, end, from, to }) => {
  const { server, camera } = choose();
  const seen = record('retrieveSearchMetadata');
  await setSpan(start, end);
  // The second click of the pair arrives with a detail of 2 and is passed over, so just one search
  // is recorded.
  await searchButton.dblClick();
  const [first, second] = [from, to].map((time) => new Date(`2026-03-01T${time}`));
  expect(seen).toEqual([['retrieveSearchMetadata', server, [camera], [], first, second, false, false]]);
  // The selector hears its own request and shows the span from it, so the field has the start that
  // is searched and not the one typed.
  await expect.element(page.getByLabelText('Start time')).toHaveValue(from);
});

test('without inputs, or with an end that is not after the start, nothing is searched', async () => {
  await setSpan('10:00', '11:00');
  await expect.element(searchButton).toBeDisabled();
  choose();
  await expect.element(searchButton).toBeEnabled();
  await setSpan('11:00', '11:00');
  await expect.element(searchButton).toBeDisabled();
});

test('a microphone alone is searched on the timeline, and not for thumbnails', async () => {
  const { server } = choose();
  await setSpan('10:00', '11:00');
  const microphone = new AudioDevice(server, '7', 'Yard', true, true);
  publish('searchInputsSelected', [], [microphone]);
  await expect.element(searchButton).toBeEnabled();
  // The selector doesn't listen to this message. The button is judged by the new mode only when
  // the inputs are told again.
  publish('searchModeChange', searchMode.thumbnail);
  publish('searchInputsSelected', [], [microphone]); // as the tree of inputs tells it then
  await expect.element(searchButton).toBeDisabled();
});

test("the fields can be read by the recorder's clock, and follow the span of the search to the second", async () => {
  const offset = userTimeZoneOffset() + 5.5;
  const { server, camera } = choose(offset);
  const seen = record('retrieveSearchMetadata');
  await page.getByLabelText('Server time').click();
  await setSpan('10:00', '12:00');
  await searchButton.click();
  const start = new Clock(offset).read({ date: '2026-03-01', time: '10:00' });
  expect(seen[0]?.slice(4)).toEqual([start, new Date(Number(start) + 120 * MINUTE), true, false]);

  // The start lies 30.5 seconds after 10:00, which the field can't show. As nobody changes the
  // fields, the next search takes the stored moments and not the digits, and so loses nothing. The
  // zoom itself is recorded as seen[1], and the search after it as seen[2].
  const [from, to] = [30_500, 40 * MINUTE].map((later) => new Date(Number(start) + later));
  if (!from || !to) return;
  publish('retrieveSearchMetadata', server, [camera], [], from, to, true, true); // as a zoom does
  await expect.element(page.getByLabelText('End time')).toHaveValue('10:40');
  await searchButton.click();
  expect(seen[2]?.slice(4)).toEqual([from, to, true, true]); // nobody has typed another start
});

test('where another system is chosen for the next search, the fields are read by its clock, also after a zoom', async () => {
  const zone = userTimeZoneOffset();
  const { server, camera } = choose(zone + 2);
  choose(zone + 5);
  const [from, to] = [new Date('2026-03-01T10:00'), new Date('2026-03-01T12:00')];
  // The fields first show this span by the clock of the recorder that is searched, and then go on
  // to that of the chosen one: 10:00 here is 15:00 five hours further on.
  publish('retrieveSearchMetadata', server, [camera], [], from, to, true, true);
  await expect.element(page.getByLabelText('Start time')).toHaveValue('15:00');
});

test('a start that was typed is wanted until a search has begun there', async () => {
  const { camera } = choose();
  const seen = record('retrieveSearchMetadata');
  await setSpan('10:05', '12:05');
  await searchButton.click();
  publish('searchRefused');
  await searchButton.click();
  tellSearched([camera]);
  await searchButton.click();
  // Showing the span of the first search replaces the typed start by one that isn't picked. The
  // second search still gives false, because the selector remembers a new start until it hears
  // what has been searched.
  expect(seen.map((asked) => asked.at(-1))).toEqual([false, false, true]);
});

test('in the hour that comes twice, a span that nobody changes is searched as it was', async () => {
  await setTimeZone('Europe/Berlin');
  const { server, camera } = choose();
  const seen = record('retrieveSearchMetadata');
  // The clocks go back at 01:00Z that day, so 02:10 can mean 00:10Z or 01:10Z. Read from the
  // digits, the start would become the earlier one. The untouched fields give back the moment they
  // were shown with, seconds included.
  const span = ['2026-10-25T01:10:20Z', '2026-10-25T01:40:30Z'].map((time) => new Date(time)) as [Date, Date];
  publish('retrieveSearchMetadata', server, [camera], [], ...span, false);
  await expect.element(page.getByLabelText('Start time')).toHaveValue('02:10');
  await searchButton.click();
  expect(seen.at(-1)?.slice(4, 7)).toEqual([...span, false]);
});

test('a span that somebody types has both of the hours that read alike', async () => {
  await setTimeZone('Europe/Berlin');
  choose();
  const seen = record('retrieveSearchMetadata');
  await setSpan('02:00', '02:45', '2025-10-26');
  await searchButton.click();
  // The start is the first 02:00, at 00:00Z, and the end the second 02:45, at 01:45Z, so 45 typed
  // minutes become an hour and three quarters. The span from 01:00 to 01:45 below comes once and
  // keeps its length.
  expect(seen[0]?.slice(4, 6)).toEqual([new Date('2025-10-26T00:00Z'), new Date('2025-10-26T01:45Z')]);
  await setSpan('01:00', '01:45', '2025-10-26');
  await searchButton.click();
  expect(seen[1]?.slice(4, 6)).toEqual([new Date('2025-10-25T23:00Z'), new Date('2025-10-25T23:45Z')]);
});

test('in the first of two hours that read alike, a span that somebody types ends in that one', async () => {
  await setTimeZone('Europe/Berlin');
  // It is 02:40 for the first time. An end of 02:20 is at first read as the later one, 01:20Z,
  // which is still to come, and so the limit takes the earlier one, 00:20Z.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2025-10-26T00:40Z') });
  onTestFinished(() => void vi.useRealTimers());
  choose();
  const seen = record('retrieveSearchMetadata');
  await setSpan('01:30', '02:20', '2025-10-26');
  await searchButton.click();
  expect(seen[0]?.slice(4, 6)).toEqual([new Date('2025-10-25T23:30Z'), new Date('2025-10-26T00:20Z')]);
});

test('by the clock of the next recorder, what was searched keeps its instant, and what was typed its digits', async () => {
  const here = deviceClock.offsetAt(new Date());
  choose(here + 2);
  const seen = record('retrieveSearchMetadata');
  await page.getByLabelText('Server time').click();
  await setSpan('10:00', '12:00');
  const digits = () =>
    ['Start time', 'End time'].map((name) => (page.getByLabelText(name).element() as HTMLInputElement).value);
  choose(here + 5);
  expect(digits()).toEqual(['10:00', '12:00']);
  await searchButton.click();
  // The same digits mean an instant three hours earlier by this clock than by the one they were
  // typed for.
  const noon = new Clock(here + 5).read({ date: '2026-03-01', time: '12:00' });
  expect(seen[0]?.[5]).toEqual(noon);

  choose(here + 2);
  // The search has turned the typed times into plain instants. From here on another clock changes
  // the digits, 10:00 less three hours, and the end that is searched stays the same.
  expect(digits()).toEqual(['07:00', '09:00']);
  await searchButton.click();
  expect(seen[1]?.[5]).toEqual(noon);
});

test('what was typed stays on the way from one recorder to another, though it lies ahead by the clock of the browser', async () => {
  const here = deviceClock.offsetAt(new Date());
  choose(here + 6);
  await page.getByLabelText('Server time').click();
  // An hour ago by a clock six hours ahead reads as five hours from now by the browser's. While
  // nothing is chosen, the fields are read by the browser's clock, and the check for times that
  // lie ahead is left out, or else the digits would change here. By the next clock, seven hours
  // ahead, they mean two hours ago.
  const typed = new Clock(here + 6).fieldsOf(new Date(Date.now() - 60 * MINUTE));
  const time = typed.time.slice(0, 5);
  await page.getByLabelText('Start date').fill(typed.date);
  await page.getByLabelText('Start time').fill(time);
  publish('searchInputsSelected', [], []);
  choose(here + 7);
  await expect.element(page.getByLabelText('Start date')).toHaveValue(typed.date);
  await expect.element(page.getByLabelText('Start time')).toHaveValue(time);
});

test("the recorder's clock stays chosen while the user exchanges the only camera", async () => {
  const { camera } = choose(userTimeZoneOffset() + 2);
  const serverTime = page.getByLabelText('Server time');
  await serverTime.click();
  publish('searchInputsSelected', [], []);
  // Without a camera there is no recorder whose clock could be shown, but the wish for it is kept
  // apart from the radio button and applies again with the next camera.
  await expect.element(serverTime).not.toBeChecked();
  publish('searchInputsSelected', [camera], []);
  await expect.element(serverTime).toBeChecked();
});

test("a recorder that tells no time zone is searched by the browser's clock, whatever was chosen for another one", async () => {
  await setTimeZone('Europe/Berlin');
  choose(-5);
  const seen = record('retrieveSearchMetadata');
  const serverTime = page.getByLabelText('Server time');
  await serverTime.click();
  choose('untold');
  await expect.element(serverTime).toBeDisabled();
  await expect.element(serverTime).not.toBeChecked();
  await setSpan('14:00', '15:00');
  await searchButton.click();
  // Berlin is one hour ahead of UTC on this day, so 14:00 is 13:00Z.
  const span = ['2026-03-01T13:00Z', '2026-03-01T14:00Z'].map((time) => new Date(time));
  expect(seen[0]?.slice(4, 7)).toEqual([...span, false]);
  // The search above said that it goes by the browser's clock. That doesn't replace the earlier
  // wish, because a recorder without a time zone left the user no choice.
  choose(-5);
  await expect.element(serverTime).toBeChecked();
});

test('nothing is searched after the present moment', async () => {
  choose();
  const seen = record('retrieveSearchMetadata');
  const yesterday = deviceClock.fieldsOf(new Date(Date.now() - 24 * 60 * MINUTE)).date;
  // A start far back could make the span longer than one search may be. The end would then be cut
  // to that length and not to the present.
  await page.getByLabelText('Start date').fill(yesterday);
  await page.getByLabelText('End date').fill('2999-01-01');
  await searchButton.click();
  const end = seen[0]?.[5];
  expect(Math.abs(Number(end) - Date.now())).toBeLessThan(MINUTE);
});

test('the same moments are searched by the clock of a recorder where the fields would lie ahead', async () => {
  const { server, camera } = choose(userTimeZoneOffset() - 6);
  const seen = record('retrieveSearchMetadata');
  // By a clock six hours behind, the digits of the start would mean four hours from now. The
  // selector then keeps the instants and changes the digits instead.
  const [from, to] = [120, 60].map((ago) => new Date(Date.now() - ago * MINUTE));
  if (!from || !to) return;
  publish('retrieveSearchMetadata', server, [camera], [], from, to, false);
  await page.getByLabelText('Server time').click();
  await searchButton.click();
  expect(seen.at(-1)?.slice(4, 7)).toEqual([from, to, true]);
});

/** A search of one camera, from ten to noon, that may be exported. */
function searchToExport(offset?: number) {
  const { server, camera } = choose(offset);
  Object.assign(server.userPermissions?.searchPermissions ?? {}, { exportVideo: true });
  const [start, end] = [new Date('2026-03-01T10:00:20'), new Date('2026-03-01T12:00:40')];
  // Asking puts the span into the fields, and the answer makes it the one that has been searched.
  // The export is offered only where the two agree, so the tests can do either alone.
  const ask = (from = start, to = end) =>
    publish('retrieveSearchMetadata', server, [camera], [], from, to, false);
  const answer = (from = start, to = end) => tellSearched([camera], { start: from, end: to });
  ask();
  answer();
  return { server, start, end, ask, answer };
}

const isOffered = () => !(quickExport.element() as HTMLButtonElement).disabled;

test('all that was searched can be exported while no part of it is marked', async () => {
  searchToExport();
  const seen = record('showVideoExportDialog');
  await expect.element(quickExport).toBeEnabled();
  publish('videoExportStartTimeSet', new Date());
  await expect.element(quickExport).toBeDisabled();
  await expect
    .element(quickExport)
    .toHaveAttribute('title', 'Quick Export - First clear the export markers.');
  publish('videoExportStartTimeSet', null);
  await expect.element(quickExport).toHaveAttribute('title', 'Quick Export');
  await quickExport.click();
  expect(seen).toEqual([['showVideoExportDialog']]);
});

test('other times than those of the search have to be searched before they can be exported', async () => {
  const { start, end, ask, answer } = searchToExport();
  const time = page.getByLabelText('End time');
  await time.fill('12:30');
  expect(isOffered()).toBe(false);
  await expect.element(quickExport).toHaveAttribute('title', 'Quick Export - First search these times.');
  await time.fill('');
  expect(isOffered()).toBe(false);
  // With 12:00 back, the field reads as it was shown, so the stored 12:00:40 counts again and
  // equals the end of the search. An empty field gives no time, which equals no end.
  await time.fill('12:00');
  expect(isOffered()).toBe(true);

  const later = new Date(+end + 30 * MINUTE);
  ask(start, later);
  expect(isOffered()).toBe(false);
  answer(start, later);
  expect(isOffered()).toBe(true);
});

test("the same digits by the recorder's clock are other times", async () => {
  searchToExport(userTimeZoneOffset() + 2);
  await page.getByLabelText('Server time').click();
  // By the recorder's clock, 10:00 is 08:00 here, which hasn't been searched.
  expect(isOffered()).toBe(false);
  await page.getByLabelText('Client time').click();
  expect(isOffered()).toBe(true);
});

test.each([
  { button: 'Reverse', asks: ['slowDownSearch', -1] },
  { button: 'Fast reverse', asks: ['speedUpSearch', -1] },
  { button: 'Forward', asks: ['slowDownSearch', 1] },
  { button: 'Fast forward', asks: ['speedUpSearch', 1] },
  { button: 'Pause', asks: ['changePlayState', playState.pause] },
  { button: 'Step forward', asks: ['stepSearch', '+1'] },
])('"$button" asks for $asks, and shows what comes of it', async ({ button, asks }) => {
  const pressed = () => node.querySelector<HTMLElement>('#imgButtons [aria-pressed=true]')?.title;
  // Puts the mark on a button that none of the cases clicks last, apart from fast reverse itself,
  // so a click that moved the mark on its own would be noticed.
  publish('searchSpeedChanged', -200);
  const seen = record('changePlayState', 'speedUpSearch', 'slowDownSearch', 'stepSearch');
  await page.getByRole('button', { name: button, exact: true }).click();
  expect(seen).toEqual([asks]);
  expect(pressed()).toBe('Fast reverse');
  publish('searchSpeedChanged', 0);
  expect(pressed()).toBe('Pause');
});

test('the clock stands at nothing again once there is no search', () => {
  const clock = () => node.querySelector('#timestamp')?.textContent;
  tellSearched([choose().camera]);
  publish('searchTimeUpdated', new Date(2026, 2, 1, 10), false, 0);
  expect(clock()).toBe('03/01/2026 10:00:00 AM');
  tellSearched([choose().camera], { clock: new Clock(5.5) });
  publish('searchTimeUpdated', new Date(2026, 2, 1, 10), true, 5.5);
  expect(clock()).toMatch(/^03\/01\/2026 10:00:00 AM \(GMT/); // beside pictures that have the recorder's time
  tellSearched([]);
  // With no search left, the display fills its templates with zeros, and the zone goes as well.
  expect(clock()).toBe('00/00/00 00:00:00');
});

test('the upper edge gives the bar another height, which others hear', async () => {
  const seen = record('searchBarResized');
  const edge = page.getByLabelText('Height of the search bar');
  const { height } = node.getBoundingClientRect();
  edge.element().dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowUp', bubbles: true }));
  // The message may come after the key has been handled, so the test waits until the height it
  // tells matches that of the bar.
  await expect.poll(() => seen.at(-1)?.[1]).toMatchObject({ height: node.offsetHeight });
  expect(node.offsetHeight).toBeGreaterThan(height);
});

test.each([400, 600])('in %i pixels, the end of the span stands below its start', (width) => {
  const { width: usual } = node.style;
  // The node is shared, so a width left behind would change the layout for whatever runs next.
  onTestFinished(() => {
    node.style.width = usual;
  });
  node.style.width = `${width}px`;
  const [start, end] = ['Start date', 'End date'].map((name) =>
    page.getByLabelText(name).element().getBoundingClientRect(),
  );
  expect(end?.left).toBe(start?.left);
  expect(end?.top).toBeGreaterThan(start?.top ?? 0);
});
