/*
 * Drives the search bar in a browser and checks what it shows and which messages it publishes. One
 * bar is built when the module loads and is shared by the tests, so beforeEach brings back mode,
 * pause, rights and search, and a test that changes the width or the panel items puts them back
 * itself. Messages go in through publish, and record collects those that come out. Answers that a
 * test needs, such as searchTimeUpdated after a seek, it publishes itself.
 */
import '../../../../css/advanced/search.css';
import '../../../../css/advanced/searchTimeline.css';
import { html, render } from 'lit-html';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { setHidden } from '../../../../../test/browser/setHidden';
import { emptyUnseenCanvases } from '../../../../../test/inside/habits/canvases';
import * as KZWEB2 from '../../../api-v2';
import { record } from '../../address/testing/record';
import { publish, subscribe } from '../../core/bus';
import { mode, playState, searchMode } from '../../core/types';
import { showMenu } from '../../kit/menu/showMenu';
import { openModal } from '../../kit/modal/openModal';
import { state } from '../../state/state';
import { StateManager } from '../../systems/StateManager';
import { tellSearched } from '../../systems/testing/tellSearched';
import { searchFrame } from '../searchFrame';
import { SearchMetadataContent } from './SearchMetadataContent';
import { SearchTimeline } from './SearchTimeline';

const { MetadataInformation, MetadataItem, Metadata } = KZWEB2;

/** An hour on a scale of 720 pixels: ten seconds for each half of them. */
const start = new Date('2026-03-02T10:00:00');
const after = (seconds: number) => new Date(start.getTime() + seconds * 1000);

emptyUnseenCanvases(); // ahead of the widgets, which all tests share
new StateManager();
subscribe('changePlayState', (changed) => publish('playStateChange', changed)); // the panel manager's part
const node = document.createElement('div');
node.id = 'SearchBar';
// At this width the scale is 720 pixels wide and begins 150 pixels from the left, so a pixel
// stands for five seconds. The places in the tests are reckoned from these numbers.
node.style.cssText = 'width: 910px; position: absolute; top: 0; left: 0';
document.body.append(node);
render(searchFrame(), node);
new SearchTimeline({ node, initialStart: start, initialEnd: after(3600) });
new SearchMetadataContent({ node });

const recorder = new KZWEB2.Server(new KZWEB2.Service('https://gate.example/'), 'Gate', '1', false, '0x1');
const cameras = ['Gate', 'Yard'].map((name, index) => new KZWEB2.Camera(recorder, index + 1, 0, name));
const [gate, yard] = cameras;
/**
 * Calling it again replaces the answer of the same spy, so a test can withdraw the right to export
 * midway.
 */
const grant = (exportVideo: boolean) =>
  vi
    .spyOn(recorder, 'getCurrentPermissions')
    .mockReturnValue({ searchPermissions: { base: true, exportVideo } } as KZWEB2.UserPermissions);

/** At the gate, an alarm of a second within a long free run; in the yard, motion. */
function showSearch(end = after(3600), from = start) {
  // The alarm overlaps the free run, so one of the two has to win in the row of the gate. The
  // motion runs to 4000 s, past the end of the usual search at 3600 s.
  const metadata = new Metadata([
    new MetadataInformation(gate, [
      new MetadataItem(after(1000), after(1001), ['alarm']),
      new MetadataItem(after(0), after(1800), ['freeRun']),
    ]),
    new MetadataInformation(yard, [new MetadataItem(after(900), after(4000), ['motion'])]),
  ]);
  tellSearched(cameras, { start: from, end, metadata });
  // Puts the pointer at 10:10:00, from which the drags and keys below are reckoned.
  publish('searchTimeUpdated', after(600), false, 0);
}

const canvas = page.getByRole('img', { name: 'Recordings' });
const pointer = page.getByRole('slider', { name: 'Time' });

/** Sends what a mouse does on the pointer, at a place of the scale. */
const send = (name: string, seconds: number, buttons = 1) =>
  pointer.element().dispatchEvent(
    new PointerEvent(name, {
      bubbles: true,
      isPrimary: true,
      pointerId: 1,
      pointerType: 'mouse',
      buttons,
      pressure: buttons / 2,
      clientX: 150 + seconds / 5,
    }),
  );

// Search mode, pause, the right to export and the hour-long search are set anew, because the
// shared bar keeps what the test before has left.
beforeEach(async () => {
  await page.viewport(1000, 700);
  publish('modeChange', mode.search);
  publish('playStateChange', playState.pause);
  grant(true);
  showSearch();
});

test('each column of a row shows the weightiest reason, and moving the pointer draws no row again', async () => {
  const element = canvas.element() as HTMLCanvasElement;
  const context = element.getContext('2d');
  // The canvas gets its size only after layout, so reading pixels earlier could meet the wrong
  // width.
  await expect.poll(() => element.width).toBe(720 * devicePixelRatio);
  const colorAt = (seconds: number, row: number) => {
    // Second 1000 lies in column 200, times the device's pixel ratio. The row needs no such
    // factor, as the canvas has one line of pixels for each camera.
    const column = (seconds / 5) * devicePixelRatio;
    const [red, green, blue] = context?.getImageData(column, row, 1, 1).data ?? [];
    return `#${[red, green, blue].map((part = 0) => part.toString(16).padStart(2, '0')).join('')}`;
  };
  const [freeRun, alarm, motion, nothing] = ['#81d097', '#b21700', '#0062d7', '#dadada'];
  // The alarm lasts one second of the five that a pixel covers, and still colors its column. At
  // 2000 s the free run has been over since 1800 s.
  expect([500, 1000, 1500, 2000].map((time) => colorAt(time, 0))).toEqual([freeRun, alarm, freeRun, nothing]);
  expect([500, 1000, 3590].map((time) => colorAt(time, 1))).toEqual([nothing, motion, motion]);

  const drawing = vi.spyOn(CanvasRenderingContext2D.prototype, 'putImageData');
  publish('searchTimeUpdated', after(1200), false, 0);
  // A drawing put off to the next frame would otherwise come after the check and go unnoticed.
  await new Promise(requestAnimationFrame);
  expect(drawing).not.toHaveBeenCalled();
  expect(pointer.element().ariaValueText).toBe('10:20:00 AM');
  // The counterpart: 200 pixels less leave a scale of 520, which must be drawn anew. It also
  // proves that the spy notices drawing.
  node.style.width = '710px';
  await expect.poll(() => element.width).toBe(520 * devicePixelRatio);
  expect(drawing).toHaveBeenCalled();
  node.style.width = '910px';
  drawing.mockRestore();
});

test('the rows are seen again where the browser has emptied their canvas unseen', () => {
  const element = canvas.element() as HTMLCanvasElement;
  const before = element.toDataURL();
  setHidden(true);
  setHidden(false);
  // Compared to a boolean first, so that a failure does not print two long data URLs.
  expect(element.toDataURL() === before).toBe(true);
});

test('a press on the rows seeks once, and plays on only where the search has played', async () => {
  // The array goes on filling while the test runs. Each entry is the name of a message, followed
  // by its arguments.
  const heard = record('changePlayState', 'setSearchPosition');
  const at = (seconds: number) => ({ position: { x: seconds / 5, y: 1 } });
  // Two clicks at pixel 360, which is 1800 s, must give one pause and one seek. The search was
  // paused, so the last argument is false; after the play below it is true.
  await canvas.dblClick(at(1800));
  publish('playStateChange', playState.play);
  await canvas.click(at(1200));
  expect(heard).toEqual([
    ['changePlayState', playState.pause],
    ['setSearchPosition', after(1800), false],
    ['changePlayState', playState.pause],
    ['setSearchPosition', after(1200), true],
  ]);
});

test('the pointer shows the frames below it while it is dragged, and whoever gives up is back where the search was', async () => {
  const heard = record('updateSearchFramesForTime', 'setSearchPosition');
  // The browser refuses to capture a pointer that does not exist, and these events are made by
  // hand, so the call is replaced.
  const capture = vi.spyOn(document.documentElement, 'setPointerCapture').mockReturnValue();
  send('pointerdown', 600);
  send('pointermove', 1200);
  // An update during the drag must not pull the pointer away from the hand: it still reads
  // 10:20:00, not 10:10:01.
  publish('searchTimeUpdated', after(601), false, 0); // where the search has paused
  expect(pointer.element().ariaValueText).toBe('10:20:00 AM');
  send('pointermove', 1205);
  send('pointerup', 1205, 0);
  send('pointerdown', 1205);
  send('pointermove', 2400);
  // Giving up seeks back to 1205 s, where the first drag ended. The release that follows must add
  // no further seek.
  await userEvent.keyboard('{Escape}');
  send('pointerup', 2400, 0);
  capture.mockRestore();
  expect(heard).toEqual([
    ['updateSearchFramesForTime', after(1200)],
    ['updateSearchFramesForTime', after(1205)],
    ['setSearchPosition', after(1205), true],
    ['updateSearchFramesForTime', after(2400)],
    ['setSearchPosition', after(1205), false],
  ]);
});

test('a screen reader hears where the pointer is when the focus comes and after each move, and no running time', async () => {
  const hear = (seconds: number) => {
    publish('searchTimeUpdated', after(seconds), false, 0);
    return pointer.element().ariaValueText;
  };
  publish('playStateChange', playState.play);
  expect(hear(601)).toBe('10:10:01 AM');
  // Moves the focus to a button, and the spoken time still follows the search.
  await userEvent.click(page.getByRole('button', { name: 'Gate' }));
  expect(hear(602)).toBe('10:10:02 AM');
  (pointer.element() as HTMLElement).focus();
  // With the focus on the pointer and the search playing, the spoken text stays at the last value
  // before the focus came.
  expect([hear(603), hear(604)]).toEqual(['10:10:02 AM', '10:10:02 AM']);
  // A page is 360 s, a tenth of this hour, so the move goes from 604 to 964 s, and that time is
  // told again.
  await userEvent.keyboard('{PageUp}');
  expect(hear(964)).toBe('10:16:04 AM');
});

test('whoever takes the pointer by its time moves it as far as the hand goes, and a click there seeks nowhere', () => {
  const heard = record('updateSearchFramesForTime', 'setSearchPosition');
  const capture = vi.spyOn(document.documentElement, 'setPointerCapture').mockReturnValue();
  // Taken 200 s to the right of the line at 600 s. The hand then goes 100 s further, so the
  // pointer lands on 700 s and not on 900 s, where the mouse is.
  send('pointerdown', 800);
  send('pointermove', 900);
  send('pointerup', 900, 0);
  capture.mockRestore();
  // The time now reads 700 s. A click at pixel 310 would mean (310 - 150) * 5 = 800 s on the rows
  // below, but the label stops it from getting there.
  page
    .getByText('10:11:40 AM')
    .element()
    .dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1, clientX: 310 }));
  expect(heard).toEqual([
    ['updateSearchFramesForTime', after(700)],
    ['setSearchPosition', after(700), true],
  ]);
});

test('many rows scroll, and take nothing from the panels', () => {
  // The height with two rows, which sixteen must not exceed.
  const { offsetHeight } = node;
  const many = Array.from({ length: 16 }, (_one, index) => new KZWEB2.Camera(recorder, index + 1, 0, 'Yard'));
  const metadata = many.map(
    (camera) => new MetadataInformation(camera, [new MetadataItem(start, after(60), ['motion'])]),
  );
  tellSearched(many, { start, end: after(3600), metadata: new Metadata(metadata) });
  const rows = node.querySelector('#Scroll');
  rows?.scrollTo(0, 1000);
  // Stays 0 if the rows fit without scrolling, so this shows that they do overflow.
  expect(rows?.scrollTop).toBeGreaterThan(0);
  expect(node.offsetHeight).toBe(offsetHeight);
});

test('both edges of a search are its very start and end, also where these are no whole seconds', async () => {
  // Rounded down to a whole second of the clock, the start would become 10:00:00, which lies
  // before the search.
  const [first, last] = [after(0.4), after(3600.7)];
  showSearch(last, first);
  const heard = record('setSearchPosition');
  pointer.element().focus();
  await userEvent.keyboard('{Home}{End}');
  expect(heard).toEqual([
    ['setSearchPosition', first, false],
    ['setSearchPosition', last, false],
  ]);
});

test('keys step the search, except where they have a meaning of their own, and move the pointer', async () => {
  const heard = record('stepSearch', 'setSearchPosition');
  page.getByRole('button', { name: 'Gate' }).element().focus();
  await userEvent.keyboard('{ArrowUp}{ArrowRight}');
  // Arrow keys choose among radio buttons, so this one adds no step to the list.
  page.getByRole('radio', { name: 'Client time' }).element().focus();
  await userEvent.keyboard('{ArrowRight}');
  pointer.element().focus();
  // On the pointer, PageUp and End seek to a time, 600 + 360 = 960 s and the end, while the arrow
  // still steps the search as it does elsewhere.
  await userEvent.keyboard('{PageUp}{End}{ArrowLeft}');
  const dialog = openModal({ title: 'Alert', content: html`The search is refused.` });
  // The focus is then no longer inside the dialog, and the open dialog alone must keep the key
  // from stepping.
  (document.activeElement as HTMLElement).blur(); // as after a press beside the dialog
  await userEvent.keyboard('{ArrowLeft}');
  dialog.close();
  publish('modeChange', mode.live);
  await userEvent.keyboard('{ArrowLeft}');
  expect(heard).toEqual([
    ['stepSearch', '-10'],
    ['stepSearch', '+1'],
    ['setSearchPosition', after(960), false],
    ['setSearchPosition', after(3600), false],
    ['stepSearch', '-1'],
  ]);
});

test('the menu marks an export at its place, and another one where that would end before it begins', async () => {
  const heard = record('setVideoExportStartTime', 'setVideoExportEndTime', 'setSearchPosition');
  // Opens the menu at a time on the rows and tells for each entry, in order, whether it can be
  // used.
  const readMenu = async (seconds: number) => {
    await canvas.click({ button: 'right', position: { x: seconds / 5, y: 9 } });
    await expect.element(page.getByRole('menu')).toBeVisible();
    return page
      .getByRole('menuitem')
      .elements()
      .map(({ ariaDisabled }) => ariaDisabled !== 'true');
  };
  expect(await readMenu(900)).toEqual([true, true, false, false]);
  await page.getByRole('menuitem', { name: 'Mark Export Start' }).click();
  expect(heard).toEqual([['setVideoExportStartTime', after(900)]]);

  // Stands for the answer to the request above. Only now does a start mark exist, which makes the
  // fourth entry usable.
  publish('videoExportStartTimeSet', after(900));
  expect(await readMenu(895)).toEqual([true, true, false, true]);
  await page.getByRole('menuitem', { name: 'Mark Export End' }).click();
  // An end at 895 s would lie before the start at 900 s, so the start is cleared first and the end
  // set after it.
  expect(heard.slice(1)).toEqual([
    ['setVideoExportStartTime', null],
    ['setVideoExportEndTime', after(895)],
  ]);
  // The mark is still there, 900 / 5 = 180 pixels along the scale: the request to clear it does
  // not remove it until the answer with null is published.
  const mark = node.querySelector('.exportStart')?.getBoundingClientRect();
  expect(mark?.left).toBe(150 + 180);
  publish('videoExportStartTimeSet', null);

  publish('searchTimeUpdated', after(600), false, 0);
  await page.getByRole('slider').click({ button: 'right' });
  // The time is read when the entry is chosen and not when the menu opens, so the mark gets 600.7
  // s instead of 600 s.
  publish('searchTimeUpdated', after(600.7), false, 0); // it is still coming to rest
  await page.getByRole('menuitem', { name: 'Mark Export End' }).click();
  expect(heard.at(-1)).toEqual(['setVideoExportEndTime', after(600.7)]);
  grant(false);
  expect(await readMenu(900)).toEqual([false, false, false, false]);
  // Closes the menu, which would otherwise stay open into the next test.
  await userEvent.keyboard('{Escape}');
});

test('a click beside any menu seeks only on the timeline, and only in search mode', async () => {
  const heard = record('setSearchPosition');
  const { top, bottom } = canvas.element().getBoundingClientRect();
  const clickBeside = async (clientX: number, clientY = (top + bottom) / 2) => {
    showMenu([{ text: 'Zoom' }], { x: 20, y: 500 });
    await expect.element(page.getByRole('menu')).toBeVisible();
    // The layer of the menu receives the click, so only the coordinates can tell what lies beneath
    // it.
    document
      .querySelector('.menuLayer')
      ?.dispatchEvent(new MouseEvent('click', { bubbles: true, clientX, clientY }));
  };
  // Left of the scale, which begins at 150, so the share is negative and nothing is sought.
  await clickBeside(100);
  await clickBeside(150 + 300, node.getBoundingClientRect().bottom + 20); // as on the pictures
  await clickBeside(150 + 360);
  publish('modeChange', mode.live);
  await clickBeside(150 + 360);
  expect(heard).toEqual([['setSearchPosition', after(1800), false]]);
});

test('the buttons beside the ruler stop at the limits of a search', async () => {
  const heard = record('zoomSearch', 'shiftSearch');
  const isOff = () =>
    ['#shiftLeft', '#shiftRight', '#zoomIn1', '#zoomOut2'].map((id) =>
      node.querySelector(id)?.matches('.disabled'),
    );
  expect(isOff()).toEqual([false, false, false, false]);
  // At five minutes the search cannot be zoomed in further, so the click on #zoomIn1 below
  // publishes nothing and the list begins with #zoomOut1.
  showSearch(after(300));
  expect(isOff()).toEqual([false, false, true, false]);
  node.querySelector<HTMLElement>('#zoomIn1')?.click();
  node.querySelector<HTMLElement>('#zoomOut1')?.click();
  node.querySelector<HTMLElement>('#shiftLeft')?.click();
  expect(heard).toEqual([
    ['zoomSearch', false],
    ['shiftSearch', 'shiftLeft'],
  ]);
  // With an end that is still to come, #shiftRight and #zoomOut2 are off.
  const tomorrow = new Date(Date.now() + 86_400_000);
  showSearch(tomorrow);
  expect(isOff()).toEqual([false, true, false, true]);
});

test('thumbnails are marked where they were recorded, and the one under the mouse tells what it stands for', async () => {
  publish('searchModeChange', searchMode.thumbnail);
  publish('searchModeUpdated', searchMode.thumbnail);
  tellSearched(cameras.slice(0, 1), { start, end: after(3600) });
  await page.getByRole('button', { name: 'OK' }).click(); // it has found nothing
  // Four thumbnails of 900 s each are 180 pixels wide. Number 2, counted from 0, begins at 1800 s
  // and so at pixel 360.
  publish('thumbnailMarkOnTimeline', { length: 4 } as KZWEB2.Layout, 900);
  publish('changeTimelineBackground', 2, 900);
  const selected = node.querySelector('.timeline .selected')?.getBoundingClientRect();
  expect([node.querySelectorAll('.timeline .frameSpan').length, selected?.left, selected?.width]).toEqual([
    4,
    150 + 360,
    180,
  ]);
  // The timestamp of a frame is in seconds, while a Date counts milliseconds.
  const frame = { frameTimestamp: after(1800).getTime() / 1000 } as KZWEB2.ThumbnailSearchInfo;
  publish('thumbnailMarkOnMetadataContent', [frame]);
  const findMark = () => node.querySelector('.recorded .frameSpan');
  expect(findMark()?.getBoundingClientRect().left).toBe(150 + 360);
  publish('thumbnailSearchDestroyed', 4);
  expect(findMark()).toBeNull();
  // Marked once more, so that the new search has something to remove.
  publish('thumbnailMarkOnMetadataContent', [frame]);
  showSearch(after(7200)); // another search lies on another scale
  expect(node.querySelectorAll('.frameSpan')).toHaveLength(0);
  // beforeEach does not reset the search mode, so it is put back here.
  publish('searchModeChange', searchMode.timeline);
  publish('searchModeUpdated', searchMode.timeline);
});

test('a mouse leaves only the camera that it presses, and whoever presses without one takes away just that', async () => {
  const told = record('updateSearchInputsSelections');
  const name = page.getByRole('button', { name: 'Gate' });
  // The second click of a double click must not count as another press, which would bring all
  // cameras back. Hence a single entry for both.
  await name.dblClick();
  name.element().focus();
  // Nothing has answered the first message, so both cameras still count as selected, and taking
  // away Gate leaves [false, true].
  await userEvent.keyboard('{Enter}');
  expect(told.map(([, areSelected]) => areSelected)).toEqual([
    [true, false],
    [false, true],
  ]);
});

test('an enlarged camera gives its place back to all at a click on its name, and a microphone takes none from the others', async () => {
  const microphone = new KZWEB2.AudioDevice(recorder, 3, 'Intercom', true, true);
  tellSearched(cameras, { ...state.searched, audioInputs: [microphone] });
  const { currentPanelItems } = state;
  const { items, zoomedPanel } = currentPanelItems;
  // The panel items belong to the shared state and would otherwise reach into later tests.
  onTestFinished(() => void Object.assign(currentPanelItems, { items, zoomedPanel }));
  Object.assign(currentPanelItems, { items: cameras, zoomedPanel: 0 });
  // Only Gate is reported as seen, because it is enlarged, though both cameras have their panels.
  publish('searchInputsSelectionsUpdated', [true, false], [...cameras], [false], [microphone]);
  const told = record('updateSearchInputsSelections');
  await page.getByRole('button', { name: 'Intercom' }).click();
  await page.getByRole('button', { name: 'Gate' }).click();
  // Both presses tell both cameras as selected, so the enlarging does not count as a choice. The
  // microphone is off in the second entry because nothing has answered the first.
  expect(told.map(([, ...selections]) => selections)).toEqual([
    [[true, true], [true]],
    [[true, true], [false]],
  ]);
});
