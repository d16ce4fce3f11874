import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { AudioDevice } from '../../api-v2/video/AudioDevice';
import { Camera } from '../../api-v2/video/Camera';
import { RecorderMap } from '../../api-v2/video/RecorderMap';
import { View } from '../../api-v2/video/View';
import { publish, subscribe } from '../core/bus';
import { layouts } from '../core/layouts';
import type { SystemRecord } from '../core/records';
import { mode, panelItem } from '../core/types';
import { state } from '../state/state';
import { beginStep } from '../systems/progress';
import { LiveRestore } from './LiveRestore';
import type { LiveScreen } from './Screen';
import { ServiceLists } from './ServiceLists';
import { addSystem } from './testing/addSystem';
import { record } from './testing/record';

const [, four, six] = layouts;

beforeEach(() => {
  state.modes.main = mode.live;
});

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

function restore(screen: Partial<LiveScreen>) {
  const lists = new ServiceLists(() => restoring.review());
  const wanted: LiveScreen = { mode: 'live', sidebar: 'cameras', items: [], ...screen };
  const restoring = new LiveRestore(wanted, lists, 48);
  onTestFinished(() => restoring.end());
  restoring.start();
  return { restoring, complete: () => restoring.complete({ mode: 'live', sidebar: 'cameras', items: [] }) };
}

/** A system has come up with these cameras. */
function load(system: SystemRecord, ...cameras: number[]): void {
  system.cameras = cameras.map((id) => new Camera(system.server, id));
  system.loaded = true;
  beginStep(system, 'loaded');
}

test('each panel is filled as soon as its system is there, and says what it waits for until then', () => {
  const depot = addSystem('1', { cameras: [5] });
  const gate = addSystem('2', { progress: 'loading' });
  const seen = record('changePanelLayout', 'attachItemPanel', 'explainEmptyPanel', 'zoomPanel');
  const { restoring, complete } = restore({
    layout: four,
    items: [inPanel(0, '1', '5'), inPanel(2, '2', 7), inPanel(3, 'gone', 1)],
    zoomedPanel: 2,
  });
  expect(seen).toEqual([
    ['changePanelLayout', four],
    ['attachItemPanel', 0, depot.cameras[0]],
    ['explainEmptyPanel', 2, 'Connecting to System 2…'],
    ['zoomPanel', 2],
  ]);
  expect(complete()).toMatchObject({ items: [inPanel(2, '2', 7), inPanel(3, 'gone', 1)] });

  seen.length = 0;
  load(gate, 7);
  restoring.review(gate);
  expect(seen).toEqual([
    ['explainEmptyPanel', 2, ''],
    ['attachItemPanel', 2, gate.cameras[0]],
  ]);
  expect(restoring.isWaiting).toBe(false);
});

test('a system that wants a password can be logged in to from its panel, also after the question was closed', () => {
  addSystem('2', { isLoggedIn: false, progress: 'idle' }).server.loginRequired = true;
  const seen = record('explainEmptyPanel', 'displayLoginCredentialsDialog');
  const notices: unknown[] = [];
  const ending = new AbortController();
  subscribe('explainEmptyPanel', (_panel, notice) => notices.push(notice), ending.signal);
  restore({ items: [inPanel(1, '2', 7)] });
  expect(seen).toEqual([
    ['displayLoginCredentialsDialog', 'System 2', '', '2'],
    ['explainEmptyPanel', 1, 'Log in to System 2'],
  ]);
  ending.abort();
  const [notice] = notices;
  if (notice instanceof HTMLElement) notice.querySelector('button')?.click();
  expect(seen.slice(2)).toEqual([['displayLoginCredentialsDialog', 'System 2', '', '2']]);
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
    const seen = record('attachItemPanel', 'explainEmptyPanel', 'displayLoginCredentialsDialog');
    const items = [inPanel(0, '3', 6)];
    const { restoring, complete } = restore({ items });
    expect(seen).toEqual([['explainEmptyPanel', 0, text]]);
    expect(system.loaded).toBe(true);
    expect(restoring.isWaiting).toBe(isComing);
    expect(complete()).toMatchObject({ items });

    load(system, 6);
    restoring.review(system);
    expect(seen.at(-1)).toEqual(['attachItemPanel', 0, system.cameras[0]]);
  },
);

test('what the user does meanwhile wins', () => {
  const system = addSystem('4', { progress: 'loading' });
  const { restoring, complete } = restore({
    layout: six,
    items: [0, 1, 5].map((panel) => inPanel(panel, '4', panel)),
    view: { name: 'Yard', systemIds: ['4'] },
    zoomedPanel: 1,
  });
  const seen = record('attachItemPanel', 'setView', 'zoomPanel');
  publish('panelAttachedItem', 0, new Camera(system.server, 9));
  if (four) publish('panelLayoutChanged', four);
  expect(complete()).toMatchObject({ items: [inPanel(1, '4', 1)], view: undefined });
  load(system, 0, 1, 5);
  restoring.review(system);
  expect(seen).toEqual([['attachItemPanel', 1, system.cameras[1]]]);
});

test('a view that the user chooses decides on all panels', () => {
  addSystem('12', { progress: 'loading' });
  const { restoring } = restore({
    items: [inPanel(0, '12', 1)],
    view: { name: 'Yard', systemIds: ['12'] },
    zoomedPanel: 0,
  });
  const seen = record('setView', 'zoomPanel');
  publish('viewSet', new View('Roof'));
  restoring.review();
  expect(restoring.isWaiting).toBe(false);
  expect(seen).toEqual([]);
});

test('what panels show in another mode changes nothing about those that wait', () => {
  const system = addSystem('5', { progress: 'loading' });
  const { complete } = restore({ items: [inPanel(0, '5', 1)] });
  state.modes.main = mode.search;
  publish('panelAttachedItem', 0, new Camera(system.server, 9));
  expect(complete()).toMatchObject({ items: [inPanel(0, '5', 1)] });
});

test('a map is found again under another session, and only among those of its system', () => {
  const [one, other] = [addSystem('6', {}), addSystem('7', {})];
  const mapOf = ({ server }: SystemRecord, id: string) => new RecorderMap(server.service, id, server);
  const map = mapOf(other, '0x2f_/Ground_floor');
  const seen = record('attachItemPanel');
  restore({ items: [inPanel(0, '7', '/Ground_floor', panelItem.map)] });
  expect(seen).toEqual([]);
  publish('serverMapsLoaded', [one, other], [mapOf(one, '0x1a_/Ground_floor'), map]);
  expect(seen).toEqual([['attachItemPanel', 0, map]]);
});

test('what a log-in may bring is looked for once more in the lists that follow it', () => {
  const system = addSystem('13', {});
  const map = new RecorderMap(system.server.service, '0x2f_/Vault', system.server);
  const seen = record('attachItemPanel', 'explainEmptyPanel', 'setView');
  const missing = 'Not available on System 13. Log in to System 13';
  const { restoring, complete } = restore({ items: [inPanel(1, '13', '/Vault', panelItem.map)] });
  const ofView = restore({ view: { name: 'Yard', systemIds: ['13'] } });
  publish('serverMapsLoaded', [system], []);
  publish('serversViewsLoaded', [system], [], []);
  expect(seen.slice(-2)).toEqual([
    ['explainEmptyPanel', 1, missing],
    ['explainEmptyPanel', 0, missing],
  ]);

  system.server.sessionId = 'session-13';
  restoring.review(system);
  ofView.restoring.review(system);
  expect(complete()).toMatchObject({ items: [{ itemId: '/Vault' }] });
  expect(ofView.complete()).toMatchObject({ view: { name: 'Yard' } });
  publish('serverMapsLoaded', [system], [map]);
  expect(seen).toContainEqual(['attachItemPanel', 1, map]);
  publish('serversViewsLoaded', [system], [new View('Yard')], []);
  expect(seen.at(-1)).toEqual(['setView', 'Yard']);
});

test('a view comes with the views of all its systems, and the zoom after it', () => {
  const [one, other] = [addSystem('8', { cameras: [1] }), addSystem('9', {})];
  const seen = record('setView', 'zoomPanel', 'attachItemPanel');
  const view = { name: 'Yard', systemIds: ['8', '9', 'gone'] };
  const { complete } = restore({ layout: four, items: [inPanel(0, '8', 1)], view, zoomedPanel: 1 });
  publish('serversViewsLoaded', [one], [new View('Yard')], []);
  expect(seen).toEqual([['attachItemPanel', 0, one.cameras[0]]]);
  expect(complete()).toMatchObject({ view, zoomedPanel: 1 });
  publish('serversViewsLoaded', [one, other], [new View('Yard')], []);
  expect(seen.slice(1)).toEqual([
    ['setView', 'Yard'],
    ['zoomPanel', 1],
  ]);
  publish('viewSet', new View('Yard'));
  expect(complete()).toMatchObject({ view: undefined });
});

test('a view that is gone leaves its cameras, or else a word', () => {
  const system = addSystem('10', { cameras: [1], isLoggedIn: true });
  const seen = record('setView', 'attachItemPanel', 'explainEmptyPanel');
  const view = { name: 'Yard', systemIds: ['10'] };
  restore({ items: [inPanel(0, '10', 1)], view });
  publish('serversViewsLoaded', [system], [], []);
  expect(seen).toEqual([['attachItemPanel', 0, system.cameras[0]]]);
  restore({ view });
  publish('serversViewsLoaded', [system], [], []);
  expect(seen.at(-1)).toEqual(['explainEmptyPanel', 0, 'Not available on System 10.']);
});

test('a microphone is listened to once the system has listed it', () => {
  const system = addSystem('11', {});
  const seen = record('attachAudioInput');
  const { restoring, complete } = restore({ audioInput: { systemId: '11', itemId: 3 } });
  expect(complete()).toMatchObject({ audioInput: { itemId: 3 } });
  const microphone = new AudioDevice(system.server, '3');
  system.audio = [microphone];
  restoring.review(system);
  restoring.review(system);
  expect(seen).toEqual([['attachAudioInput', microphone]]);
});
