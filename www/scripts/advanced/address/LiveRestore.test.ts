/*
 * Checks how a screen of live video comes back panel by panel while its systems, cameras, maps and
 * views arrive in varying order. A test hands part of a screen to `restore()`, then changes system
 * records and publishes bus events as a connecting system would. The outcome is read from the
 * state and the panels' text through `seen()`, and from `current.describe()`, which must still
 * name what hasn't arrived. State, panels and container are shared by the tests, so every restore
 * is ended when its test finishes.
 */
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { AudioDevice } from '../../api-v2/video/AudioDevice';
import { Camera } from '../../api-v2/video/Camera';
import { RecorderMap } from '../../api-v2/video/RecorderMap';
import { View } from '../../api-v2/video/View';
import { ViewSlotItem } from '../../api-v2/video/viewItems';
import { publish } from '../core/bus';
import { layouts } from '../core/layouts';
import type { SystemRecord } from '../core/records';
import { mode, panelItem } from '../core/types';
import { PanelManager } from '../panels/PanelManager';
import { state } from '../state/state';
import { beginStep } from '../systems/progress';
import { StateManager } from '../systems/StateManager';
import { CurrentScreen } from './CurrentScreen';
import { LiveRestore } from './LiveRestore';
import type { LiveScreen } from './Screen';
import { addSystem } from './testing/addSystem';
import { record } from './testing/record';

const [, four, six] = layouts;

// The panels live as long as the page, so all tests share them.
const current = new CurrentScreen(() => {});
// Neither manager is kept in a variable. The tests reach them through the bus, the state and the
// container.
new StateManager();
const container = document.createElement('div');
document.body.append(container);
new PanelManager({ container });

// The panels are shared, so live mode is set again whatever mode the test before left behind.
beforeEach(() => publish('modeChange', mode.live));

const inPanel = (
  panel: number,
  systemId: string,
  itemId: number | string,
  kind: 1 | 2 = panelItem.camera,
) => ({
  panel,
  systemId,
  itemId,
  kind,
});

function restore(screen: Partial<LiveScreen>): LiveRestore {
  // The spread comes last, so an explicit `layout: undefined` replaces the default. The test of an
  // address with only a view name depends on that.
  const restoring = new LiveRestore({ mode: 'live', sidebar: 'cameras', layout: four, items: [], ...screen });
  // Registered before the start, so that a restore which throws halfway is still ended and doesn't
  // wait on into the next test.
  onTestFinished(() => restoring.end());
  restoring.start();
  return restoring;
}

/** What each panel holds, by name, or else says. */
const seen = () =>
  state.currentPanelItems.items.map((item, panel) => {
    // Private-use characters are dropped, which leaves only readable words to compare.
    const text = container.children[panel]?.textContent.replace(/\p{Co}/gu, '') ?? '';
    // An empty panel is -1 in the state. Its text then tells whether it is free, waiting or has
    // failed.
    return item !== -1 && 'name' in item ? item.name : text.replace(/\s+/g, ' ').trim();
  });

const EMPTY = 'drag camera here';

/** A system has come up with these cameras. */
function load(system: SystemRecord, ...cameras: number[]): void {
  // The cameras are in the record before the step is announced, because whoever hears of the step
  // looks for them there.
  system.cameras = cameras.map((id) => new Camera(system.server, id, undefined, `Camera ${id}`));
  system.loaded = true;
  beginStep(system, 'loaded');
}

test('each panel is filled as soon as its system is there, and says what it waits for until then', () => {
  addSystem('1', { cameras: [5] });
  const gate = addSystem('2', { progress: 'loading' });
  const items = [inPanel(0, '1', 5), inPanel(2, '2', 7), inPanel(3, 'gone', 1)];
  const restoring = restore({ items, zoomedPanel: 2 });
  expect(seen()).toEqual(['Camera 5', EMPTY, 'Connecting to System 2…', 'Not Connected.']);
  // The description holds all three items although only one panel is filled, so a reload at this
  // point would lose nothing.
  expect(current.describe()).toMatchObject({ items, zoomedPanel: 2 });
  load(gate, 7);
  expect(seen()).toEqual(['Camera 5', EMPTY, 'Camera 7', 'Not Connected.']);
  expect(current.describe()).toMatchObject({ items });
  // System 'gone' was never added. `isWaiting` skips systems that aren't listed, so panel 3 alone
  // doesn't keep it true.
  expect(restoring.isWaiting).toBe(false);
});

test('a system that wants a password can be logged in to from its panel', () => {
  addSystem('2', { isLoggedIn: false, progress: 'idle' }).server.loginRequired = true;
  const asked = record('displayLoginCredentialsDialog');
  restore({ items: [inPanel(1, '2', 7)] });
  expect(seen()[1]).toBe('Log in to System 2');
  container.children[1]?.querySelector('button')?.click();
  expect(asked).toEqual([['displayLoginCredentialsDialog', 'System 2', '', '2']]);
});

test.each([
  { who: 'somebody who is logged in', isLoggedIn: true, text: 'Not available on System 3.', isComing: false },
  {
    who: 'somebody who may see more after a log-in',
    isLoggedIn: false,
    text: 'Not available on System 3. Log in to System 3',
    isComing: true,
  },
])(
  'a camera that is gone keeps its empty panel until it comes back, for $who',
  ({ isLoggedIn, text, isComing }) => {
    const system = addSystem('3', { cameras: [5], isLoggedIn });
    // Camera 6 is asked for while the system lists only camera 5.
    const items = [inPanel(0, '3', 6)];
    const restoring = restore({ items });
    expect(seen()[0]).toBe(text);
    expect(system.loaded).toBe(true);
    // The system is loaded in both cases, so the log-in alone decides: without one, more cameras
    // may still turn up.
    expect(restoring.isWaiting).toBe(isComing);
    expect(current.describe()).toMatchObject({ items });
    load(system, 6);
    expect(seen()[0]).toBe('Camera 6');
  },
);

test('what the user does meanwhile wins', () => {
  const system = addSystem('4', { progress: 'loading' });
  restore({
    layout: six,
    items: [0, 1, 5].map((panel) => inPanel(panel, '4', panel)),
    view: { name: 'Yard', systemIds: ['4'] },
  });
  // Panels 0, 1 and 5 are waiting. The user fills panel 0 and then shrinks the layout to four,
  // which drops panel 5 and the name of the view.
  publish('attachItemPanel', 0, new Camera(system.server, 9, undefined, 'Another'));
  if (four) publish('changePanelLayout', four);
  expect(current.describe()).toMatchObject({
    items: [inPanel(0, '4', 9), inPanel(1, '4', 1)],
    view: undefined,
  });
  load(system, 0, 1, 5);
  // The view comes too late. Its name was given up with the user's changes, so it must not touch
  // the panels.
  publish('serversViewsLoaded', [system], [new View('Yard')], []);
  expect(seen()).toEqual(['Another', 'Camera 1', EMPTY, EMPTY]);
});

test('what panels show in another mode changes nothing about those that wait', () => {
  const system = addSystem('5', { progress: 'loading' });
  restore({ items: [inPanel(0, '5', 1)] });
  publish('modeChange', mode.search);
  publish('attachItemPanel', 0, new Camera(system.server, 9, undefined, 'Searched'));
  load(system, 1);
  // The search shows a single panel here. Camera 1 has arrived meanwhile but must not replace what
  // the search shows.
  expect(seen()).toEqual(['Searched']);
  publish('modeChange', mode.live);
  expect(seen()[0]).toBe('Camera 1');
});

/**
 * The id serves as the name too, so `seen()` tells exactly which map was found.
 */
const mapOf = ({ server }: SystemRecord, id: string) => new RecorderMap(server.service, id, server, '0', id);

test('a map is found again under another session, and only among those of its system', () => {
  const [one, other] = [addSystem('6', {}), addSystem('7', {})];
  restore({ items: [inPanel(0, '7', '/Ground_floor', panelItem.map)] });
  // The stored id lacks the part before the slash, which differs between sessions. This map would
  // match by its path but belongs to system 6, so the panel goes on waiting.
  publish('serverMapsLoaded', [one], [mapOf(one, '0x1a_/Ground_floor')]);
  expect(seen()[0]).toBe('Connecting to System 7…');
  publish(
    'serverMapsLoaded',
    [one, other],
    [mapOf(one, '0x1a_/Ground_floor'), mapOf(other, '0x2f_/Ground_floor')],
  );
  expect(seen()[0]).toBe('0x2f_/Ground_floor');
});

/**
 * A camera's place in the arguments is its panel: 2, 3 puts camera 2 into panel 0 and camera 3
 * into panel 1.
 */
const storedView = (name: string, { server }: SystemRecord, ...cameras: number[]) =>
  new View(
    name,
    null,
    cameras.map((id, panel) => new ViewSlotItem(id, server, Camera, panel)),
    4,
    four,
  );

test('what a log-in may bring is looked for once more in the lists that follow it', () => {
  const system = addSystem('13', { cameras: [1] });
  restore({ items: [inPanel(1, '13', '/Vault', panelItem.map)] });
  publish('serverMapsLoaded', [system], []);
  expect(seen()[1]).toBe('Not available on System 13. Log in to System 13');
  // The system counts as logged in from here on, so the later notice no longer offers a log-in.
  system.server.sessionId = 'session-13';
  publish('serverMapsLoaded', [system], [mapOf(system, '0x2f_/Vault')]);
  expect(seen()[1]).toBe('0x2f_/Vault');

  restore({ view: { name: 'Yard', systemIds: ['13'] } });
  publish('serversViewsLoaded', [system], [], []);
  expect(seen()[0]).toBe('Not available on System 13.');
  expect(current.describe()).toMatchObject({ view: { name: 'Yard', systemIds: ['13'] } });
  publish('serversViewsLoaded', [system], [storedView('Yard', system, 1)], []);
  expect(seen()[0]).toBe('Camera 1');
});

test('a view that was renamed or deleted leaves its cameras, and its name in the address', () => {
  const system = addSystem('10', { cameras: [1], isLoggedIn: true });
  const view = { name: 'Yard', systemIds: ['10'] };
  restore({ items: [inPanel(0, '10', 1)], view });
  // 'Garden' holds the same camera, but a view is found by its name, so it isn't taken for 'Yard'.
  publish('serversViewsLoaded', [system], [storedView('Garden', system, 1)], []);
  expect(seen()).toEqual(['Camera 1', EMPTY, EMPTY, EMPTY]);
  expect(current.describe()).toMatchObject({ view });
});

test('an address that has nothing but the name of a view gets its layout, and the zoom after it', () => {
  const [one, other] = [addSystem('8', { cameras: [1] }), addSystem('9', { cameras: [2, 3] })];
  // Starts from another layout and an empty first panel, so that the change to the view's own
  // layout shows.
  if (six) publish('changePanelLayout', six);
  publish('detachItemPanel', 0);
  restore({ layout: undefined, view: { name: 'Yard', systemIds: ['9', 'gone'] }, zoomedPanel: 1 });
  // The name fits, but system 8 is not among the systems of the reference, so neither layout nor
  // zoom may change yet.
  publish('serversViewsLoaded', [one], [storedView('Yard', one, 1)], []);
  expect(state.currentPanelItems).toMatchObject({ layout: six, zoomedPanel: undefined });
  expect(current.describe()).toMatchObject({ view: { systemIds: ['9', 'gone'] }, zoomedPanel: 1 });
  // Two views of system 9 now share the name. Neither is picked, and the panel says why.
  publish(
    'serversViewsLoaded',
    [one, other],
    [2, 3].map((id) => storedView('Yard', other, id)),
    [],
  );
  expect(seen()[0]).toBe('There are several views named Yard.');
  const views = [storedView('Yard', one, 1), storedView('Yard', other, 2, 3)];
  publish('serversViewsLoaded', [one, other], views, []);
  expect(seen()).toEqual(['Camera 2', 'Camera 3', EMPTY, EMPTY]);
  expect(state.currentPanelItems).toMatchObject({ layout: four, zoomedPanel: 1 });
});

test('a microphone is listened to once its system has come and listed it', () => {
  const heard = record('attachAudioInput');
  restore({ audioInput: { systemId: '11', itemId: 3 } });
  // The system is added only after the restore has started, so the microphone has to be found by
  // the ids alone.
  const system = addSystem('11', {});
  expect(current.describe()).toMatchObject({ audioInput: { itemId: 3 } });
  const microphone = new AudioDevice(system.server, '3');
  system.audio = [microphone];
  publish('serverAudioInputsLoaded', system);
  // The list is announced twice, yet the microphone must be attached once.
  publish('serverAudioInputsLoaded', system);
  expect(heard).toEqual([['attachAudioInput', microphone]]);
});
