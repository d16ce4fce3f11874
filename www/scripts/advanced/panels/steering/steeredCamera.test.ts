/*
 * Checks in a real browser which camera the drawer, the tool bar's button, the keys, the pointer
 * and the wheel steer, and when a movement begins and stops. One set of widgets serves the whole
 * page, so each test starts with a fresh system of four cameras and logs it out at the end. Tests
 * act through bus messages or real and made-up input events. They then compare what drawer, button
 * and frames say, or the messages and camera moves recorded on the way. Panels count from 0 and
 * cameras from 1, so "Camera 3" begins in panel 2.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { middleOf, mouse, pressWithoutSize } from '../../../../../test/browser/finger';
import { playHabit } from '../../../../../test/browser/playHabit';
import { pressAsInSafari } from '../../../../../test/inside/habits/safari';
import { swipeTouchpad } from '../../../../../test/inside/habits/touchpad';
import { digitalPtzTypes, ptzDirections, ptzTypes } from '../../../api-v2/head/mediaTypes';
import { LiveUserPermissions, UserPermissions } from '../../../api-v2/permissions/UserPermissions';
import { ResponseStatus } from '../../../api-v2/ResponseStatus';
import type { Camera } from '../../../api-v2/video/Camera';
import { addSystem } from '../../address/testing/addSystem';
import { record } from '../../address/testing/record';
import { publish } from '../../core/bus';
import { layouts } from '../../core/layouts';
import type { SystemRecord } from '../../core/records';
import { mode } from '../../core/types';
import { findOwnTarget } from '../../kit/drag/dropTargets';
import { getSystem } from '../../state/queries';
import { state } from '../../state/state';
import { cameraMoves } from '../../systems/cameraMoves';
import { StateManager } from '../../systems/StateManager';
import { PanelManager } from '../PanelManager';
import { zoomTo } from './digitalPtz';
import { PtzControls } from './PtzControls';
import { PtzControlsDialog } from './PtzControlsDialog';

const [one, four] = layouts;

// The widgets live as long as the page, so all tests share them.
const room = document.createElement('div');
room.id = 'Right';
room.style.cssText = 'width: 400px; height: 300px';
const container = document.createElement('div');
container.className = 'panelContainer';
const drawer = document.createElement('div');
const button = document.createElement('button');
room.append(container);
document.body.append(room, drawer, button);
new StateManager();
new PanelManager({ container });
new PtzControlsDialog({ node: drawer });
new PtzControls({ ptzControls: button });

/**
 * Calls click() on the element, so no pointer events come before it. That chooses a panel without
 * pressing on its picture, which could move the camera.
 */
const click = (panel: number) =>
  container.querySelector<HTMLElement>(`[data-panel-id="${panel}"] .manualPTZ`)?.click();
function openMenu(panel: number): void {
  const node = container.querySelector(`[data-panel-id="${panel}"]`);
  node?.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true }));
}
/**
 * Hands the cargo straight to the panel's drop target, without a drag. The cargo is what panel 0
 * shows, so after dropOn(3) the same camera is in two panels, and a test can tell whether the
 * panel or merely the camera is remembered.
 */
function dropOn(panel: number): void {
  const node = container.querySelector(`[data-panel-id="${panel}"]`);
  const cargo = { kind: 'camera', camera: itemOf(0) } as const;
  if (node) findOwnTarget(node, cargo)?.onDrop(cargo);
}
/** A camera begins to move once the running task is over. */
async function press(key: string, ctrlKey = false): Promise<void> {
  // The target is the document and no element, so steerWithKeyboard finds no focused panel and has
  // to ask findMeant. Keys sent this way therefore test the choice of the panel, whatever has the
  // focus.
  document.dispatchEvent(new KeyboardEvent('keydown', { key, code: key, ctrlKey }));
  await new Promise((resolve) => setTimeout(resolve));
  document.dispatchEvent(new KeyboardEvent('keyup', { key, code: key }));
}
/**
 * Reads the state anew with each call, so after a swap or a new view it gives what the panel shows
 * by then. The cast holds only while there is a camera in that panel.
 */
const itemOf = (panel: number) => state.currentPanelItems.items[panel] as Camera;

/**
 * Goes into the name of each system, also of the second one that a test adds. The widgets outlive
 * the tests, so a name used twice could bring back what an earlier test has chosen.
 */
let tests = 0;

/** Four panels of live video, of cameras that nobody has chosen before. All of them can be steered but "Camera 2", which has digital PTZ. */
beforeEach(() => {
  const system = addSystem(`${++tests}`, { cameras: [1, 2, 3, 4] });
  const rights = Object.assign(new LiveUserPermissions(), { base: true, cameras: true, ptz: true });
  system.server.passthroughPermissions = new UserPermissions(rights);
  for (const camera of system.cameras) {
    const isFixed = camera.id === 2;
    Object.assign(camera, {
      video: true,
      formats: ['jpeg'],
      ptz: !isFixed,
      ptzType: isFixed ? ptzTypes.none : ptzTypes.standard,
      digitalPtzTypes: isFixed ? [digitalPtzTypes.normal] : [],
    });
  }
  publish('modeChange', mode.live);
  if (four) publish('changePanelLayout', four);
  for (const [panel, camera] of system.cameras.entries()) publish('attachItemPanel', panel, camera);
  // Takes back what the shared widgets would otherwise carry into the next test: the open drawer,
  // the cameras and the live mode.
  onTestFinished(() => {
    publish('hidePtzControlsDialog');
    publish('serverLoggedOut', system);
    publish('modeChange', mode.configuration);
  });
});

/** What drawer and tool bar say, once the running task is over. */
async function read() {
  // One microtask is enough for the widgets to catch up. A test that has faked setTimeout could
  // still call this.
  await Promise.resolve();
  // The drawer's heading counts only while it is shown. The frames are given as positions of
  // panels: flatMap drops the empty arrays, so [2] means that the third panel alone is framed, and
  // two frames at once would show up as two numbers.
  return {
    drawer: drawer.hidden ? undefined : drawer.querySelector('h2')?.textContent,
    button: button.title,
    framed: [...container.querySelectorAll<HTMLElement>('.VideoPanel')].flatMap((panel, index) =>
      panel.querySelector('.frameBorder.steered') ? index : [],
    ),
  };
}

const steers = (name: string, panel: number) => ({
  drawer: name,
  button: `PTZ controls: ${name}`,
  framed: [panel],
});

test('the drawer steers what fills the room, else what was chosen last, wherever that is by now', async () => {
  publish('showPtzControlsDialog');
  expect(await read()).toEqual(steers('Camera 1', 0));
  click(2);
  expect(await read()).toEqual(steers('Camera 3', 2));
  // Camera 3 goes to panel 1 and Camera 2 to panel 2. The frame has to follow the camera, and the
  // next click on panel 2 meets the one that can't be steered.
  publish('swapPanelItems', 1, itemOf(1), 2, itemOf(2));
  expect(await read()).toEqual(steers('Camera 3', 1));
  click(2); // it can't be steered
  expect(await read()).toEqual(steers('Camera 3', 1));

  publish('zoomPanel', 3);
  expect(await read()).toEqual(steers('Camera 4', 3));
  // The same message again ends the enlargement. Camera 4 stays the steered one, although Camera 3
  // was the last to be clicked.
  publish('zoomPanel', 3);
  expect(await read()).toEqual(steers('Camera 4', 3));
  // With one panel, only Camera 1 is left to steer. Going back to four must not bring back Camera
  // 4, which was steered before.
  for (const layout of [one, four]) {
    if (layout) publish('changePanelLayout', layout);
    expect(await read()).toEqual(steers('Camera 1', 0));
  }
  click(3);
  expect(await read()).toEqual(steers('Camera 4', 3));
  publish('detachItemPanel', 3);
  expect(await read()).toEqual(steers('Camera 3', 2));
});

test('the drawer waits for a digital-PTZ view that takes the place of its camera', async () => {
  Object.assign(itemOf(2), { digitalPtzTypes: [digitalPtzTypes.normal] });
  publish('showPtzControlsDialog');
  click(2);
  publish('createPanelDigitalPtz', 2, digitalPtzTypes.normal);
  expect(await read()).toMatchObject({ drawer: 'Digital Camera 3', framed: [2] });
});

test('drawer and keys go along with a dragged camera, and the drawer also with one that makes room', async () => {
  publish('showPtzControlsDialog');
  // Skips panel 1, whose camera can't be steered: these are the panels 0, 2 and 3.
  const [from, , to, other] = container.querySelectorAll<HTMLElement>('.VideoPanel');
  if (from && to) await userEvent.dragAndDrop(from, to);
  expect(await read()).toEqual(steers('Camera 1', 2));
  const told = record('panelPtzActionPerformed');
  // Arrow keys count only if the panel itself is the event's target. The message for panel 2 thus
  // shows that the focus has moved there along with the camera.
  await userEvent.keyboard('{ArrowUp}');
  expect(told).toEqual([['panelPtzActionPerformed', 2, ptzDirections.up]]);
  if (other && to) await userEvent.dragAndDrop(other, to);
  expect(await read()).toEqual(steers('Camera 1', 3));
  if (other && from) await userEvent.dragAndDrop(from, other); // it is empty by now
  expect(await read()).toEqual(steers('Camera 1', 0));
});

test('the drawer waits for a camera that is out of reach, and a hand on it lets go', async () => {
  const { server } = itemOf(2);
  const system = getSystem(server.id) as SystemRecord;
  // A second system that stays within reach, with a steerable camera in panel 0. Without it, the
  // drawer would have nothing to switch to by mistake while Camera 3 is away.
  const other = addSystem(`${++tests}`, { cameras: [5] });
  const [nearer] = other.cameras as [Camera];
  Object.assign(nearer, { video: true, formats: ['jpeg'], ptz: true, ptzType: ptzTypes.standard });
  other.server.passthroughPermissions = server.passthroughPermissions;
  publish('attachItemPanel', 0, nearer);
  onTestFinished(() => publish('serverLoggedOut', other));
  click(2);
  publish('showPtzControlsDialog');
  const arrow = page.getByRole('button', { name: 'Left', exact: true, includeHidden: true });
  await expect.element(arrow).toBeVisible();
  // Kept to be compared by identity further down: losing the system and getting it back must not
  // replace the choice, not even by an equal one.
  const { chosen } = state.currentPanelItems;
  const place = middleOf(arrow.element());
  const moves = vi.spyOn(cameraMoves, 'move');
  const told = () => moves.mock.calls.map(([camera, direction]) => [camera.name, direction]);
  const { left, none } = ptzDirections;
  await mouse.move(place);
  await mouse.down(place);
  expect(told()).toEqual([['Camera 3', left]]);

  const rights = server.passthroughPermissions;
  // Rights and the loaded flag change before the message goes out, so whoever hears it already
  // finds the new state. The drawer has to name Camera 3 either way.
  const tell = async (isLoaded: boolean) => {
    server.passthroughPermissions = isLoaded ? rights : null;
    system.loaded = isLoaded;
    publish('serverLoaded', server.id, isLoaded);
    expect(await read()).toEqual(steers('Camera 3', 2));
  };
  await tell(false);
  await mouse.up(place);
  await userEvent.click(drawer.querySelector('h2') as Element);
  await mouse.down(place);
  await mouse.up(place);
  await tell(true);
  // The press that was under way when the system went has led to one start and one stop. Letting
  // go of the mouse adds no second stop, and the whole press made in between adds nothing.
  expect(told()).toEqual([
    ['Camera 3', left],
    ['Camera 3', none],
  ]);
  expect(state.currentPanelItems.chosen).toBe(chosen);
  await mouse.down(place);
  await mouse.up(place);
  expect(told().slice(2)).toEqual([
    ['Camera 3', left],
    ['Camera 3', none],
  ]);

  // One that may no longer be turned doesn't hand the user's pointer on to another one either.
  server.passthroughPermissions = new UserPermissions(new LiveUserPermissions());
  publish('serverLoaded', server.id, true);
  expect(await read()).toEqual(steers('Camera 3', 2));
  await mouse.down(place);
  await mouse.up(place);
  // Two calls from the interrupted press and two from the one after the return make four, so the
  // press without rights has sent none.
  expect(moves).toHaveBeenCalledTimes(4);
  vi.restoreAllMocks();
});

/** A hand above the first panel, and where it moves the camera there. */
async function prepareHand() {
  const moves: string[] = [];
  // Replaces the real move, so nothing is sent to a camera and only the directions are noted, in
  // their order.
  const spy = vi
    .spyOn(cameraMoves, 'move')
    .mockImplementation((_camera, direction) => void moves.push(direction));
  onTestFinished(() => void spy.mockRestore());
  const panel = container.querySelector<HTMLElement>('[data-panel-id="0"]') as HTMLElement;
  await userEvent.hover(panel);
  // The tests press on areas of this cursor, which has to be there before its places can be
  // measured.
  await expect.poll(() => panel.querySelector('.ptzCursor')).not.toBeNull();
  return { panel, moves };
}

test('a press beside the middle turns a camera while it lasts, and one in the middle leaves alone who else turns it', async () => {
  const { panel, moves } = await prepareHand();
  const press = async (area: string) => {
    const place = middleOf(panel.querySelector(`.ptzCursor.${area}`) as Element);
    await mouse.move(place);
    await mouse.down(place);
    await mouse.up(place);
    // Empties the list while returning it, so the next press is judged by its own moves alone.
    return moves.splice(0);
  };
  expect(await press('l')).toEqual([ptzDirections.left, ptzDirections.none]);
  // Not even a stop may be sent here, since that would halt a movement which a preset or somebody
  // else has begun.
  expect(await press('c')).toEqual([]);
  expect(state.currentPanelItems.chosen[0]?.panel).toBe(0);

  playHabit(pressAsInSafari);
  pressWithoutSize(panel.querySelector('.ptzCursor.l') as Element, 'touch'); // VoiceOver, which chooses no place
  expect(moves).toEqual([]);
});

test('a turn of the wheel zooms a digital-PTZ view for a moment, however long the web service thinks about it', async () => {
  const { panel, moves } = await prepareHand();
  const { zoomIn, zoomOut, none } = ptzDirections;
  const answers: (() => void)[] = [];
  const ptzCanMove: Camera['ptzCanMove'] = (callback) =>
    void answers.push(() => callback(new ResponseStatus(true), true));
  Object.assign(itemOf(0), { ptzType: ptzTypes.digital, digitalPtzType: digitalPtzTypes.normal, ptzCanMove });
  // Only the timers are faked; promises go on as usual, so the awaited answers still get through.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const turn = (notches: number) =>
    panel.dispatchEvent(new WheelEvent('wheel', { deltaY: notches * 100, cancelable: true }));
  // Lets 2000 ms pass before the first answer, and 400 ms after the last one. The zoom lasts 500
  // ms from when the movement has been arranged, so it has about 100 ms left when this returns.
  // Had the time run from the turn itself, it would be over long before.
  const answer = async () => {
    await vi.advanceTimersByTimeAsync(2000);
    // The cursor asks as well, and one question waits for the other.
    while (answers.length > 0) {
      answers.shift()?.();
      await vi.advanceTimersByTimeAsync(0);
    }
    await vi.advanceTimersByTimeAsync(400);
  };
  turn(-1);
  await answer();
  // Falls into the remaining 100 ms and goes the same way, so it is ignored. The 200 ms that
  // follow pass the limit of 500 and bring the stop.
  turn(-1);
  expect(moves).toEqual([zoomIn]);
  await vi.advanceTimersByTimeAsync(200);
  expect(moves.splice(0)).toEqual([zoomIn, none]);

  // The other way counts at once, and for as long.
  turn(-1);
  await answer();
  turn(1);
  await answer();
  // The first turn's time runs out during the second one's wait of 2000 ms. Still there is just
  // one stop, before zoomOut: an outdated timer must not end the newer zoom.
  expect(moves).toEqual([zoomIn, none, zoomOut]);
  await vi.advanceTimersByTimeAsync(200);
  expect(moves).toEqual([zoomIn, none, zoomOut, none]);
});

test('a swipe on a touchpad zooms a camera once, though it goes on for long, and a brush does nothing', async () => {
  const { panel, moves } = await prepareHand();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const start = performance.now();
  const send = async (events: readonly WheelEvent[]) => {
    for (const event of events) {
      panel.dispatchEvent(event);
      // Fake time moves by 16 ms per event, so the 500 ms of a zoom can end in the middle of a
      // long swipe. What is left of the swipe must then not begin another zoom.
      await vi.advanceTimersByTimeAsync(16);
    }
    return moves.splice(0);
  };
  const { zoomIn, zoomOut, none } = ptzDirections;
  expect(await send(swipeTouchpad(-2, start).slice(0, 4))).toEqual([]);
  expect(await send(swipeTouchpad(-80, start + 5000))).toEqual([zoomIn, none]);
  expect(await send(swipeTouchpad(80, start + 10_000))).toEqual([zoomOut, none]);
});

const { normal, dewarp, panorama, dualView } = digitalPtzTypes;

// The picture of any other kind shows another place than that of the camera.
test.each([
  { kinds: [normal], view: normal },
  { kinds: [dewarp, panorama, normal], view: normal },
  { kinds: [dewarp, panorama], view: undefined },
  { kinds: [panorama, dualView], view: undefined },
])('of a camera with the views $kinds, a selection is enlarged as $view', async ({ kinds, view }) => {
  const { panel } = await prepareHand();
  Object.assign(itemOf(0), { ptz: false, ptzType: ptzTypes.none, digitalPtzTypes: kinds });
  await userEvent.keyboard('{Control>}');
  // While Control is held, the panel offers a selection only if there is a view that could enlarge
  // it.
  expect(panel.querySelector('.digitalSelect') !== null).toBe(view !== undefined);
  await userEvent.keyboard('{/Control}');
  void zoomTo(0, itemOf(0), { x: 0, y: 0, width: 0.5, height: 0.5 });
  // Asks for the item again, since a view may have taken the camera's place. In the second case
  // the normal view is the last of three, so taking the first kind would fail.
  expect(itemOf(0).digitalPtzView?.kind).toBe(view);
});

test('nobody steers what is hidden behind a panel, or belongs to another mode', async () => {
  publish('showPtzControlsDialog');
  const none = { drawer: undefined, button: 'No panel shows a camera that you can steer.', framed: [] };
  // Camera 2 fills the room and can't be steered, while the three that could be are hidden behind
  // it.
  publish('zoomPanel', 1);
  expect(await read()).toEqual(none);
  expect(button.disabled).toBe(true);
  publish('showPtzControlsDialog');
  expect(await read()).toEqual(none);
  publish('zoomPanel', 1);
  // The drawer has closed for want of a camera and has to be asked for again.
  publish('showPtzControlsDialog');
  expect(await read()).toEqual(steers('Camera 1', 0));
  for (const other of [mode.search, mode.configuration]) {
    publish('modeChange', other);
    expect(await read()).toEqual(none);
    publish('modeChange', mode.live);
    expect((await read()).button).toBe('PTZ controls: Camera 1');
  }
});

test.each([
  { what: 'the first panel before any choice', choose: () => {}, meant: 0 },
  { what: 'the panel that was clicked', choose: () => click(2), meant: 2 },
  { what: 'no other one where that has no use for them', choose: () => click(1), meant: undefined },
  {
    what: 'no other one where the user has had the menu of that',
    choose: () => openMenu(1),
    meant: undefined,
  },
  { what: 'the camera that was dropped last', choose: () => dropOn(3), meant: 3 },
  {
    what: 'the panel that fills the room, though another was clicked',
    choose: () => {
      click(2);
      publish('zoomPanel', 3);
    },
    meant: 3,
  },
])('keys that work from anywhere steer $what', async ({ choose, meant }) => {
  choose();
  const told = record('panelPtzActionPerformed', 'createPanelDigitalPtz');
  await press('PageUp');
  expect(told.map(([, panel]) => panel)).toEqual(meant === undefined ? [] : [meant]);
  told.length = 0;
  await press('z', true);
  // Only Camera 2 in panel 1 has a kind of digital PTZ. Where another panel is meant,
  // toggleDigitalPtz finds none and publishes nothing; where panel 1 is meant, it ignores PageUp
  // but answers this key.
  expect(told).toEqual(meant === undefined ? [['createPanelDigitalPtz', 1, digitalPtzTypes.normal]] : []);
});

test('a key that moves the slider in the focus steers no panel', async () => {
  const slider = document.createElement('div');
  slider.tabIndex = 0;
  // Claims the key as a slider would, before the event bubbles up to the listener on the document.
  slider.addEventListener('keydown', (event) => event.preventDefault());
  document.body.append(slider);
  onTestFinished(() => slider.remove());
  const told = record('panelPtzActionPerformed');
  slider.focus();
  await userEvent.keyboard('{PageUp}');
  expect(told).toEqual([]);
  // The same key now reaches panel 0, which shows that it was the slider that kept it away before.
  slider.blur();
  await userEvent.keyboard('{PageUp}');
  expect(told).toEqual([['panelPtzActionPerformed', 0, ptzDirections.zoomIn]]);
});
