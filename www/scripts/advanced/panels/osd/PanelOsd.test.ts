/*
 * Tests the texts that PanelOsd lays over a panel, in a real layout with measured boxes and
 * computed styles. Each test builds a panel, drives it through messages on the bus as the rest of
 * the program would, and reads the result from the DOM. The mode, the searched range and the clock
 * are shared by all tests, so they are set anew before each one. What is covered runs from the
 * live clock and notices such as a loss of video to fitting, fonts, recorded times and the bar
 * below thumbnails.
 */
import { Clock } from '@brinmoor/recordings';
import { html } from 'lit-html';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { playHabit } from '../../../../../test/browser/playHabit';
import { setTimeZone } from '../../../../../test/browser/setTimeZone';
import { enlargeDrawnText } from '../../../../../test/inside/habits/text';
import { fontWeight, osdPosition } from '../../../api-v2/head/fonts';
import { StatusCameraItem, StatusMapItem } from '../../../api-v2/server/statusRecords';
import { Camera } from '../../../api-v2/video/Camera';
import { CameraOsdInfo } from '../../../api-v2/video/CameraOsdInfo';
import { RecorderMap } from '../../../api-v2/video/RecorderMap';
import { ThumbnailSearchInfo } from '../../../api-v2/video/ThumbnailSearchInfo';
import { addSystem } from '../../address/testing/addSystem';
import { publish } from '../../core/bus';
import { maximumSearchTimeMs, minimumSearchTimeMs } from '../../core/limits';
import type { PanelItem } from '../../core/records';
import { mode, searchMode } from '../../core/types';
import { noteVideo } from '../../items/hasVideo';
import { state } from '../../state/state';
import { tellSearched } from '../../systems/testing/tellSearched';
import { PanelOsd } from './PanelOsd';

/**
 * Messages carry this index, and the PanelOsd under test is created with the same one.
 */
const PANEL = 3;

// The time stands at 250 ms past a second, so the next whole second is 750 ms away. Berlin is one
// hour ahead of UTC on that day, which tells the browser's time apart from a system's.
beforeEach(async () => {
  state.modes.main = mode.live;
  state.modes.search = searchMode.timeline;
  tellSearched([]);
  vi.useFakeTimers({
    now: new Date('2025-12-04T14:42:07.250Z'),
    toFake: ['Date', 'setTimeout', 'clearTimeout'],
  });
  // Vitest runs these callbacks in reverse order, so the panel's own cleanup still counts the fake
  // timers before the real ones return.
  onTestFinished(() => void vi.useRealTimers());
  await setTimeZone('Europe/Berlin');
});

/** A panel of 300 x 200 pixels with its texts, and the camera that it shows. */
function createPanel({ name = 'Yard', gmtOffset = 0, hasVideo = true } = {}) {
  const node = document.createElement('div');
  node.className = 'VideoPanel';
  node.style.cssText = 'width: 300px; height: 200px';
  document.body.append(node);
  const over = new AbortController();
  // Aborting the signal has to stop the clock of the text as well: a timer left over fails the
  // test that caused it.
  onTestFinished(() => {
    over.abort();
    node.remove();
    expect(vi.getTimerCount()).toBe(0);
  });
  new PanelOsd({ node, panelIndex: PANEL, signal: over.signal });
  const { server } = addSystem('1', { progress: 'idle', isLoggedIn: true });
  Object.assign(server, { name: 'Depot', gmtOffset });
  const camera = new Camera(server, 5, undefined, name, false, false, hasVideo);
  // With a format that only a socket could bring, the panel would show a notice of its own instead
  // of the texts tested here.
  camera.formats = ['jpeg'];
  // Drops the line breaks of the template and characters of the private use area, and turns hard
  // spaces into plain ones. Other spaces stay, hence the two behind the name in the expected
  // texts.
  const read = () => node.textContent.replace(/\s*\n\s*|[\ue000-\uf8ff]/g, '').replace(/\u00a0/g, ' ');
  /** As the panel does it. */
  const show = (item: PanelItem = camera) => {
    publish('setTextOsd', PANEL, '');
    publish('panelAttachedItem', PANEL, item);
  };
  return { node, camera, show, read };
}

/**
 * Unchanged, these settings show the name and the time; zone and date have to be switched on.
 */
const settingsOf = (shown: Partial<CameraOsdInfo>) =>
  Object.assign(new CameraOsdInfo(osdPosition.topLeft, true, true), shown);

// It is 14:42:07 in UTC. Without a zone the text has the browser's time, 15:42:07, whatever the
// offset of the system. With one it has the system's: 3.5 hours less is 11:12:07, and 9.5 hours
// more is 00:12:07 of the next day. Half an hour west must keep its minus although its hours are
// 0.
test.each([
  { names: 'no zone', offset: -5, settings: { date: true }, text: 'Yard  03:42:07 PM 12/04/2025' },
  {
    names: 'a western zone',
    offset: -3.5,
    settings: { timezone: true },
    text: 'Yard  11:12:07 AM (GMT-3:30)',
  },
  {
    names: 'an eastern one, where the next day has begun',
    offset: 9.5,
    settings: { timezone: true, date: true },
    text: 'Yard  12:12:07 AM (GMT9:30) 12/05/2025',
  },
  {
    names: 'half an hour',
    offset: -0.5,
    settings: { name: false, timezone: true },
    text: '02:12:07 PM (GMT-0:30)',
  },
])('a live text that names $names has the time of that zone', ({ offset, settings, text }) => {
  const { read, show } = createPanel({ gmtOffset: offset });
  show();
  expect(read()).toBe('');
  publish('showOsd', PANEL, 'Yard', settingsOf(settings));
  expect(read()).toBe(text);
});

// Hebrew and Arabic names run from right to left and could pull the digits behind them out of
// their order.
test.each(['Yard', 'שער 12', 'بوابة 3'])(
  'the parts of the text stand whole, one after the other, behind "%s"',
  (name) => {
    const { node, show } = createPanel({ name });
    show();
    publish('showOsd', PANEL, name, settingsOf({ date: true, timezone: true }));
    const parts = [...node.querySelectorAll('.osdContainer span')];
    const edges = parts
      .map((part) => part.getBoundingClientRect())
      .flatMap(({ left, right }) => [left, right]);
    // Name, time, zone and date give a left and a right edge each. If the eight numbers already
    // ascend, no part overlaps another or has changed places.
    expect(edges).toHaveLength(8);
    expect(edges).toEqual(edges.toSorted((one, other) => one - other));
  },
);

test('the name of a camera comes with its system where another system has one of that name', () => {
  const { show, read } = createPanel({ name: 'Camera 1' });
  const text = settingsOf({ time: false });
  show();
  publish('showOsd', PANEL, 'Camera 1', text);
  expect(read()).toBe('Camera 1');
  addSystem('2', { cameras: [1] });
  // The first text was written while the name was still unique, so the message is sent once more.
  publish('showOsd', PANEL, 'Camera 1', text);
  expect(read()).toBe('Camera 1 - Depot');
});

test('the clock goes on with each whole second, and rests while the panel says that its picture is late', () => {
  const { camera, read, show } = createPanel();
  show();
  publish('showOsd', PANEL, 'Yard', settingsOf({}));
  // From .250 this leads to .999, still within the same second; one more millisecond completes it.
  vi.advanceTimersByTime(749);
  expect(read()).toBe('Yard  03:42:07 PM');
  vi.advanceTimersByTime(1);
  expect(read()).toBe('Yard  03:42:08 PM');

  publish('setTextOsd', PANEL, 'acquiring video...', 'middle-center');
  expect(vi.getTimerCount()).toBe(0);
  publish('showOsd', PANEL, 'Yard', settingsOf({ date: true })); // news of the text, and none of the picture
  expect(read()).toBe('acquiring video...');
  // The clock stood at 42:08 when it came to rest, so it must resume at 42:13. The message without
  // a name or settings brings back the last ones, with the date that was announced meanwhile.
  vi.advanceTimersByTime(5000);
  publish('showOsd', PANEL);
  expect(read()).toBe('Yard  03:42:13 PM 12/04/2025');

  publish('panelDetachedItem', PANEL, camera);
  expect(vi.getTimerCount()).toBe(0);
});

test('a live camera without video says so, also without a text of its own, for as long as that lasts', () => {
  const { camera, read, show } = createPanel({ hasVideo: false });
  // What is known of the camera's video is noted before the status is published, so both agree
  // when the panel hears of it.
  const report = (loss: boolean, instance = camera) => {
    noteVideo(instance, !loss);
    publish('panelItemStatusUpdate', new StatusCameraItem(instance, false, loss), PANEL);
  };
  show();
  // No text was published, so the name behind the notice comes from the camera itself.
  expect(read()).toBe('VIDEO LOSSYard');
  report(false);
  expect(read()).toBe('');
  publish('setTextOsd', PANEL, 'acquiring video...', 'middle-center');
  // This is another object with the same server and id, and its loss must not replace what the
  // panel says.
  report(true, new Camera(camera.server, camera.id));
  expect(read()).toBe('acquiring video...');
  report(true);
  expect(read()).toBe('VIDEO LOSSYard');
  report(false);
  expect(read()).toBe('');

  report(true);
  // The state changes before the message, so that listeners find the new mode when they look.
  state.modes.main = mode.search;
  publish('modeChange', mode.search);
  expect(read()).toBe(''); // its recordings may be there
});

test('what a map has to say outlasts the loss of a camera on it', () => {
  const { read, show } = createPanel();
  const map = new RecorderMap();
  show(map);
  publish('setTextOsd', PANEL, 'The map could not be loaded.', 'middle-center');
  publish('panelItemStatusUpdate', new StatusMapItem(map, false, true), PANEL);
  expect(read()).toBe('The map could not be loaded.');
});

test('a camera that only a socket could bring says that it is unsupported', () => {
  const { camera, read, show } = createPanel();
  camera.formats = ['h264'];
  show();
  expect(read()).toBe('Unsupported FormatYard');
});

// A case without a name gets the default of createPanel.
test.each([
  { text: 'a long text', settings: { fontSize: 30, date: true } },
  { text: 'one in a wide font', settings: { fontSize: 12, timezone: true, date: true, font: 'Courier New' } },
  { text: 'a name of 500 characters', name: 'Gate '.repeat(100), settings: { date: true } },
  { text: 'one at the right edge', settings: { fontSize: 40, position: osdPosition.bottomRight } },
])('$text fits its panel, whatever its size becomes', ({ name, settings }) => {
  const { node, camera, show } = createPanel({ name });
  show();
  publish('showOsd', PANEL, camera.name, settingsOf(settings));
  // The width grows and then falls below where it began, with no message in between: the text has
  // to follow the size of the panel alone.
  for (const width of [300, 900, 200]) {
    node.style.width = `${width}px`;
    const panel = node.getBoundingClientRect();
    const line = node.querySelector('.osdContainer') as HTMLElement;
    const { left, right } = line.getBoundingClientRect();
    // Keeps a collapsed or empty line from passing the bounds below.
    expect(right - left).toBeGreaterThan(100);
    expect(left).toBeGreaterThanOrEqual(panel.left);
    expect(right).toBeLessThanOrEqual(panel.right);
    // Text does not shrink below 8 pixels. At that size a very long name may exceed its line, but
    // the line itself must still lie within the panel.
    const isSmallest = getComputedStyle(line).fontSize === '8px';
    expect(isSmallest || line.scrollWidth <= line.clientWidth).toBe(true);
  }
});

test('a text fits its panel also where the browser draws all text larger', () => {
  playHabit(enlargeDrawnText);
  const { node, camera, show } = createPanel({ name: 'A gate of this test alone' }); // what was measured is remembered
  show();
  publish('showOsd', PANEL, camera.name, settingsOf({ fontSize: 31, date: true }));
  const line = node.querySelector('.osdContainer') as HTMLElement;
  // The line has to use most of the 300 pixels, so shrinking the text far too much would fail as
  // well.
  expect(line.clientWidth).toBeGreaterThan(270);
  expect(line.scrollWidth).toBe(line.clientWidth);
});

// Every plain object inherits something called "constructor", so a careless lookup by font name
// would find it. That name and the NaN values must lead to the default look.
test.each([
  {
    of: 'a known font and colour',
    set: { font: 'Courier New', fontColor: 0xff00ff },
    color: 'rgb(255, 0, 255)',
    family: /^"Courier New"/,
    classes: 'courier Fushia',
  },
  {
    of: 'another colour',
    set: { fontColor: 0xff8c00, fontWeight: fontWeight.bold },
    color: 'rgb(255, 140, 0)',
    family: /^Helvetica/,
    classes: '',
  },
  {
    of: 'no such thing',
    set: { font: 'constructor', fontSize: Number.NaN, fontColor: Number.NaN },
    color: 'rgb(255, 255, 255)',
    family: /^Helvetica/,
    classes: 'White',
  },
])('a text has the look of its settings: $of', ({ set, color, family, classes }) => {
  const { node, camera, show } = createPanel({ name: '<b>Yard & Gate</b>' });
  show();
  publish('showOsd', PANEL, camera.name, settingsOf({ ...set, time: false }));
  const name = node.querySelector('.osd_name') as HTMLElement;
  const style = getComputedStyle(name);
  // Markup in a name has to appear as plain characters; the space at the end belongs to the name's
  // own element.
  expect([name.textContent, style.color, style.fontFamily]).toEqual([
    '<b>Yard & Gate</b> ',
    color,
    expect.stringMatching(family),
  ]);
  expect(style.fontWeight).toBe(set.fontWeight ? '700' : '400');
  expect(name.className.replace('osd_name', '').trim()).toBe(classes);
});

test('a click anywhere in the panel answers what it says, until it says something else', () => {
  const { node } = createPanel();
  const handler = vi.fn();
  publish('setTextOsd', PANEL, 'Try again', 'middle-center', { data: 7, handler });
  node.click();
  // The optional call would pass over an absent button in silence, but the two expected answers
  // reveal it. They also show that a click on the button counts once.
  node.querySelector('button')?.click();
  publish('setTextOsd', PANEL, 'Connecting');
  node.click();
  expect(handler.mock.calls.map(([, data]) => data)).toEqual([7, 7]);
});

test('a text stands beside the bar that an outside component shows along its edge', () => {
  const { node, camera, show } = createPanel();
  const bar = document.createElement('div');
  bar.className = 'association-bar left autoHide';
  bar.style.width = '40px';
  node.append(bar);
  show();
  publish('showOsd', PANEL, camera.name, settingsOf({}));
  const distance = () =>
    (node.querySelector('.osdContainer')?.getBoundingClientRect().left ?? 0) -
    node.getBoundingClientRect().left;
  // A bar that hides itself takes no room from the text. Once it stays, the text must clear its 40
  // pixels.
  expect(distance()).toBeLessThan(10);
  bar.classList.remove('autoHide');
  publish('updateOSDPosition', camera);
  expect(distance()).toBeGreaterThanOrEqual(40);
});

test('recorded video has the time that its search gives, and none before', () => {
  state.modes.main = mode.search;
  const { camera, read, show } = createPanel({ gmtOffset: -5 });
  show();
  publish('showOsd', PANEL, 'Yard', settingsOf({ timezone: true, date: true }));
  // Until the search has told its clock there is no time, and the zone is the browser's, not that
  // of the system.
  expect(read()).toBe('Yard  (GMT1:00)');
  // At five hours behind UTC, 13:00 is 08:00 in July and in November alike. Berlin changes its own
  // offset between the two days, which must not shift either time.
  tellSearched([camera], { clock: new Clock(-5) });
  publish('setSearchOsd', PANEL, new Date('2025-07-01T13:00:00Z')); // one of them lies beyond a change of the browser's clock
  expect(read()).toBe('Yard  08:00:00 AM (GMT-5:00) 07/01/2025');
  const time = new Date('2025-11-01T13:00:00Z');
  publish('setSearchOsd', PANEL, time);
  expect(read()).toBe('Yard  08:00:00 AM (GMT-5:00) 11/01/2025');
  // A notice of the panel outranks the time of the search, even if that arrives later.
  publish('setTextOsd', PANEL, 'No Video');
  publish('setSearchOsd', PANEL, time);
  expect(read()).toBe('No Video');
  publish('setTextOsd', PANEL, ''); // somebody shows another moment
  expect(read()).toBe('');
});

test('frames of a thumbnail search have their bar, with what can be done, and lose it with the search', () => {
  state.modes.main = mode.search;
  state.modes.search = searchMode.thumbnail;
  const { node, camera, read, show } = createPanel();
  const listOffered = () =>
    [...node.querySelectorAll<HTMLElement>('.videoThumbnailOsd button:enabled')].map(({ title }) => title);
  const buttons = ['Play from here', 'Shorter time range', 'Longer time range'];
  // The shortest span loses the second button. The longest still has all three, and only one
  // millisecond more takes the last away.
  for (const { span, offered } of [
    { span: minimumSearchTimeMs, offered: buttons.toSpliced(1, 1) },
    { span: maximumSearchTimeMs, offered: buttons },
    { span: maximumSearchTimeMs + 1, offered: buttons.slice(0, 2) },
  ]) {
    tellSearched([camera], { start: new Date(0), end: new Date(span) });
    show(new ThumbnailSearchInfo('search', camera, 1, 0));
    expect(listOffered()).toEqual(offered);
  }
  publish('setThumbnailTimestampOsd', PANEL, '08:00:00 AM');
  expect(read()).toBe('08:00:00 AM');
  // The frame is not detached here: the change of the search mode alone has to remove the bar.
  state.modes.search = searchMode.timeline;
  publish('searchModeChange', searchMode.timeline);
  expect(node.querySelector('.thumbnailOsdContainer')).toBeNull();
});

test.each([
  { width: 300, count: 3 },
  { width: 210, count: 3 },
  { width: 138, count: 3 },
  { width: 103, count: 1 },
])(
  'below a frame of $width pixels, the time has one line, and $count of the buttons stand beside it',
  ({ width, count }) => {
    state.modes.main = mode.search;
    state.modes.search = searchMode.thumbnail;
    const { node, camera, show } = createPanel();
    node.style.width = `${width}px`;
    show(new ThumbnailSearchInfo('search', camera, 1, 0));
    publish('setThumbnailTimestampOsd', PANEL, html`<span class="day">03/01/2026 </span>10:50:00 AM`);
    const bar = node.querySelector('.thumbnailOsdContainer') as HTMLElement;
    // Buttons without room may stay in the document, so only visible ones count.
    const buttons = [...bar.querySelectorAll('button')].filter((button) => button.checkVisibility());
    expect(buttons).toHaveLength(count);
    // Content larger than its box would mean that the time has wrapped or that something is cut
    // off.
    expect(bar.scrollWidth).toBeLessThanOrEqual(bar.clientWidth);
    expect(bar.scrollHeight).toBeLessThanOrEqual(bar.clientHeight);
  },
);
