/*
 * Runs a panel in a real browser and checks what it says on the bus and shows in its node: items
 * that come and go, frames, the focus ring, a lost canvas, and the way from a map to its cameras
 * and back. openPanel sets up a live panel with the index 2, which its label calls Panel 3. The
 * last two tests need no panel: they ask isWelcome and takeCargo directly what a drop would do.
 * The state is shared by the tests, so what they change in it has to be put back.
 */
import { expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { resultsOf } from '../../../../test/browser/answerOf';
import { coloursAtEdge } from '../../../../test/browser/coloursAtEdge';
import { playContrastTheme } from '../../../../test/browser/playContrastTheme';
import { playHabit } from '../../../../test/browser/playHabit';
import { setHidden } from '../../../../test/browser/setHidden';
import { emptyUnseenCanvases } from '../../../../test/inside/habits/canvases';
import * as KZWEB2 from '../../api-v2';
import { record } from '../address/testing/record';
import { publish, subscribe } from '../core/bus';
import type { PanelItem, SystemRecord } from '../core/records';
import { mode } from '../core/types';
import type { Cargo } from '../kit/drag/Cargo';
import { state } from '../state/state';
import { loadSystem } from '../systems/loadSystem';
import { StateManager } from '../systems/StateManager';
import { startDemoSystems } from '../systems/testing/startDemoSystems';
import { Panel } from './Panel';
import { isWelcome, takeCargo } from './takeCargo';
import { addPanelNode } from './testing/addPanelNode';

new StateManager();
// The panel manager's part.
subscribe('zoomPanel', (panel) => {
  const { currentPanelItems } = state;
  // One message both begins and ends the enlarging: sent for the enlarged panel, it clears the
  // value, and sent for another, it moves there.
  currentPanelItems.zoomedPanel = currentPanelItems.zoomedPanel === panel ? undefined : Number(panel);
});

/** A live panel, and the cameras and maps of the depot. */
async function openPanel() {
  const { service, first } = await startDemoSystems({ recorders: ['depot'] });
  await loadSystem(first);
  const [maps] = await resultsOf<[KZWEB2.Map[]]>((callback) =>
    service.getMaps(callback, [first.server], false),
  );
  // The way back from a camera looks for its map in the state, so the maps have to be announced
  // and not just fetched.
  publish('serverMapsLoaded', [first], maps);
  publish('modeChange', mode.live);
  const { node, signal } = addPanelNode();
  onTestFinished(() => {
    // An enlarged panel would otherwise carry over into the next test, which uses the same index.
    state.currentPanelItems.zoomedPanel = undefined;
  });
  new Panel({ node, index: 2, streamId: 'one', signal });
  publish('showPanel', 2, 601, 801, 0, 0);
  const [front, dock] = first.cameras;
  const [map] = maps;
  if (!front || !dock || !map) throw new Error('The depot lacks something.');
  return { node, front, dock, map };
}

/**
 * Listeners run before dispatchEvent returns, so a test can look at the result right after the
 * tap.
 */
const doubleTap = (element: Element | null) =>
  element?.dispatchEvent(new PointerEvent('doubletap', { bubbles: true, cancelable: true }));

test('a double tap ends the enlarging of a panel that still waits for its camera, and enlarges no empty one', async () => {
  const { node } = await openPanel();
  publish('zoomPanel', 2);
  // The first tap ends the enlarging. The second one finds an empty panel of normal size and must
  // leave it so.
  for (const _tap of ['first', 'second']) {
    doubleTap(node);
    expect(state.currentPanelItems.zoomedPanel).toBeUndefined();
  }
});

test('a panel tells of each item that comes or goes, and of nothing when it stays', async () => {
  const { node, front, dock } = await openPanel();
  const heard = record('panelAttachedItem', 'panelDetachedItem', 'panelAttachedGroupItem');
  // Empties the list as it reads it, so that each check sees only what came since the last one.
  const take = () => heard.splice(0);
  publish('attachItemPanel', 2, front);
  // Even an empty panel reports a detachment first, with null for the item that wasn't there.
  expect(take()).toEqual([
    ['panelDetachedItem', 2, null],
    ['panelAttachedItem', 2, front, null],
  ]);
  expect(node.ariaLabel).toBe(`Panel 3, ${front.name}`);

  publish('attachItemPanel', 2, front);
  // Neither the item already shown, nor an object that is no known kind of item, nor a message for
  // another panel may cause a report.
  publish('attachItemPanel', 2, { name: 'neither' } as unknown as PanelItem);
  publish('attachItemPanel', 1, dock);
  expect(take()).toEqual([]);

  const group = new KZWEB2.Group();
  publish('attachGroupItemPanel', 2, dock, group);
  expect(take()).toEqual([
    ['panelDetachedItem', 2, front],
    ['panelAttachedItem', 2, dock, front],
    ['panelAttachedGroupItem', 2, dock, null, group],
  ]);
  // In place of an item, -1 empties the panel.
  publish('attachItemPanel', 2, -1);
  expect(take()).toEqual([['panelDetachedItem', 2, dock]]);
  expect(node.ariaLabel).toBe('Panel 3');
});

test('the frame of the status and that of the drawer leave each other alone, and go with the item', async () => {
  const { node, front } = await openPanel();
  const frames = () =>
    [...node.querySelectorAll<HTMLElement>('.frameBorder')].map(({ style }) => style.borderColor);
  publish('attachItemPanel', 2, front);
  publish('setFrameBorderPanel', 2, 'blue');
  // The last argument names a second frame. Red then replaces blue, as both are meant for the
  // frame without a name, while green stays.
  publish('setFrameBorderPanel', 2, 'green', 'steered');
  publish('setFrameBorderPanel', 2, 'red');
  expect(frames().toSorted()).toEqual(['green', 'red']);
  publish('removeFrameBorderPanel', 2);
  expect(frames()).toEqual(['green']);
  publish('detachItemPanel', 2);
  expect(frames()).toEqual([]);
});

test('the frame of a status keeps its colour in a contrast theme', async () => {
  await playContrastTheme();
  const { node } = await openPanel();
  const wall = document.createElement('div');
  wall.className = 'panelContainer';
  // The wall takes the node's place in the document before the node moves into it, so the panel is
  // on the page when its edge is measured.
  node.replaceWith(wall);
  wall.append(node);
  onTestFinished(() => wall.remove());
  publish('setFrameBorderPanel', 2, '#b21700');
  expect((await coloursAtEdge(node))[0]).toBe('#b21700');
});

test('a panel that has the focus shows its ring inside of its frames', async () => {
  const { node } = await openPanel();
  // A colour of its own tells the ring from the frames and from the black of the panel.
  node.style.setProperty('--ring', '#ffffff');
  await userEvent.tab();
  expect(node).toHaveFocus();
  publish('setFrameBorderPanel', 2, '#ff0000');
  // The colours are listed from the outside in: the frame, then the ring, then the panel. With a
  // second frame, the ring moves further in.
  expect(await coloursAtEdge(node)).toEqual(['#ff0000', '#ffffff', '#000000']);
  publish('setFrameBorderPanel', 2, '#00ff00', 'steered');
  expect(await coloursAtEdge(node)).toEqual(['#ff0000', '#00ff00', '#ffffff', '#000000']);
});

test.each([
  {
    browser: 'says so',
    lose(canvas: HTMLCanvasElement) {
      // The picture is wiped by hand, and the event then tells the page that it has to draw again.
      canvas.getContext('2d')?.clearRect(0, 0, canvas.width, canvas.height);
      canvas.dispatchEvent(new Event('contextrestored'));
    },
  },
  {
    browser: 'only shows the page again',
    lose() {
      // No event of the canvas comes here. Going out of sight and back is the only hint that the
      // panel gets.
      setHidden(true);
      setHidden(false);
    },
    habit: emptyUnseenCanvases,
  },
])('a map is seen again where the browser has lost its canvas, and $browser', async ({ lose, habit }) => {
  // The habit has to be in place before the panel makes its canvas.
  if (habit) playHabit(habit);
  const { node, map } = await openPanel();
  publish('attachItemPanel', 2, map);
  await expect.poll(() => node.classList).toContain('hasVideo');
  const canvas = node.querySelector('canvas') as HTMLCanvasElement;
  const context = canvas.getContext('2d') as CanvasRenderingContext2D;
  const look = () => context.getImageData(0, 0, canvas.width, canvas.height).data.join();
  const before = look();
  lose(canvas);
  // Comparing first leaves just true or false to report. Otherwise a failure would print every
  // pixel of both pictures.
  expect(look() === before).toBe(true);
});

test('a camera of a map opens in its panel, and the way back leads to the same part of the map', async () => {
  const { node, map } = await openPanel();
  const heard = record('zoomPanel', 'mapDigitalPtzUpdated');
  publish('attachItemPanel', 2, map);
  await expect.poll(() => node.classList).toContain('hasVideo');
  const part = new KZWEB2.DigitalPtzRectangle(200, 100, 400, 300);
  publish('createMapDigitalPtz', 2, map);
  publish('updateMapDigitalPtz', 2, map, part);

  doubleTap(
    page
      .getByRole('button', { name: /, Camera/ })
      .first()
      .element(),
  );
  expect(node.ariaLabel).not.toContain(map.name);
  // Opening a camera from the map also enlarges the panel, which was of normal size before.
  expect(state.currentPanelItems.zoomedPanel).toBe(2);

  // A recording of the camera belongs to no map: there, the zoom ends and begins.
  publish('modeChange', mode.search);
  // Two taps leave the panel enlarged, as it was, so the way back still has an enlarging to end.
  for (const _ of ['out', 'in']) doubleTap(node);
  expect(node.ariaLabel).not.toContain(map.name);
  // Taking these two messages out of the list leaves only those of the map's own story for the
  // check further down.
  expect(heard.splice(-2)).toEqual([
    ['zoomPanel', 2],
    ['zoomPanel', 2],
  ]);
  publish('modeChange', mode.live);

  doubleTap(node);
  expect(node.ariaLabel).toBe(`Panel 3, ${map.name}`);
  expect(state.currentPanelItems.zoomedPanel).toBeUndefined();
  const shown = ['mapDigitalPtzUpdated', 2, map, part];
  // In order: the part is set, the camera opens and enlarges the panel, the way back ends that,
  // and the part is set again. The last one comes late, which is why the list is polled.
  await expect.poll(() => heard).toEqual([shown, ['zoomPanel', 2], ['zoomPanel', 2], shown]);
  // The visit is over, so a tap on the map enlarges the panel as usual.
  doubleTap(node);
  expect(heard.at(-1)).toEqual(['zoomPanel', 2]);
});

test('the way back to a map lasts while its system is away, and ends with what the user puts there', async () => {
  const { node, map, front } = await openPanel();
  const openCamera = () =>
    doubleTap(
      page
        .getByRole('button', { name: /, Camera/ })
        .first()
        .element(),
    );
  publish('attachItemPanel', 2, map);
  await expect.poll(() => node.classList).toContain('hasVideo');
  openCamera();
  const { maps } = state;
  // Without its map in the state, the way back is barred and a tap only switches the enlarging.
  // Opening the camera had begun it, so the first tap ends it and the second begins it again.
  state.maps = [];
  for (const isZoomed of [false, true]) {
    doubleTap(node);
    expect(state.currentPanelItems.zoomedPanel === 2).toBe(isZoomed);
    expect(node.ariaLabel).not.toContain(map.name);
  }
  // The visit has outlasted the absence, so one tap now leads to the map.
  state.maps = maps;
  doubleTap(node);
  expect(node.ariaLabel).toBe(`Panel 3, ${map.name}`);

  await expect.poll(() => node.classList).toContain('hasVideo');
  openCamera();
  // Another camera than the one opened from the map ends the visit, so the tap after it no longer
  // leads back.
  publish('attachItemPanel', 2, front);
  doubleTap(node);
  expect(node.ariaLabel).toBe(`Panel 3, ${front.name}`);
});

const camera = new KZWEB2.Camera({} as KZWEB2.Server, 7);
/**
 * A camera with an id of its own whose source is camera 7. A panel that shows it counts as showing
 * camera 7.
 */
const view = Object.assign(new KZWEB2.Camera(camera.server, 8), { sourceCamera: camera });
const map = new KZWEB2.Map();
const input = {} as KZWEB2.AudioDevice;
const system = {} as SystemRecord;
const place = new KZWEB2.GroupItemInfo();
const group = Object.assign(new KZWEB2.Group(), { items: [place] });

test.each<{ cargo: Cargo; message: readonly unknown[] }>([
  { cargo: { kind: 'camera', camera }, message: ['attachItemPanel', 1, camera] },
  { cargo: { kind: 'map', map, from: 0 }, message: ['attachItemPanel', 1, map] },
  { cargo: { kind: 'audioInput', input }, message: ['attachAudioInput', input] },
  { cargo: { kind: 'system', system }, message: ['populatePanelsFromServer', system] },
  { cargo: { kind: 'group', group }, message: ['attachGroupsPanels', [group], group, place, 1] },
  { cargo: { kind: 'panel', from: 4, item: camera }, message: ['swapPanelItems', 1, map, 4, camera] },
])('a $cargo.kind that is dropped on a panel does what is meant by it', ({ cargo, message }) => {
  // All five messages are recorded for each cargo, so one that is sent in addition fails the test,
  // too.
  const names = ['attachItemPanel', 'attachAudioInput', 'populatePanelsFromServer'] as const;
  const heard = record(...names, 'attachGroupsPanels', 'swapPanelItems');
  expect(isWelcome(cargo, 1, map)).toBe(true);
  takeCargo(cargo, 1, map);
  expect(heard).toEqual([message]);
});

test.each<{ reason: string; cargo: Cargo; shown?: PanelItem }>([
  { reason: 'the camera that it shows', cargo: { kind: 'camera', camera }, shown: camera },
  { reason: 'a camera of which it shows a view', cargo: { kind: 'camera', camera }, shown: view },
  { reason: 'what lies on its own map', cargo: { kind: 'camera', camera, from: 1 }, shown: map },
  { reason: 'itself', cargo: { kind: 'panel', from: 1, item: camera }, shown: camera },
  { reason: 'an empty one while it is empty, too', cargo: { kind: 'panel', from: 4, item: undefined } },
])('a panel takes no drop of $reason', ({ cargo, shown }) => {
  // The panel asked is number 1. A cargo that comes from 1 therefore comes from the panel itself
  // or from the map in it.
  expect(isWelcome(cargo, 1, shown)).toBe(false);
});
