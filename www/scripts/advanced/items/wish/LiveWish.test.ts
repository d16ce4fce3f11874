/*
 * Plays situations of live video on real panels and reads the outcome from what each panel holds
 * or says. A test puts a view on the panels, often one that is only partly there, then publishes
 * what would happen next, such as a new list, a loaded system, a drag or a change of mode. The bus
 * carries this to the wish, which fills, keeps or gives up the panels that wait. Panels, state and
 * the wish outlast a test, so what waits and what is listed is reset after each one.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { digitalPtzTypes } from '../../../api-v2/head/mediaTypes';
import { AudioDevice } from '../../../api-v2/video/AudioDevice';
import { Camera } from '../../../api-v2/video/Camera';
import { View, ViewFolder } from '../../../api-v2/video/View';
import { ViewAudioInputInfo, ViewSlotItem } from '../../../api-v2/video/viewItems';
import { addSystem } from '../../address/testing/addSystem';
import { record } from '../../address/testing/record';
import { publish } from '../../core/bus';
import { layouts } from '../../core/layouts';
import type { SystemRecord } from '../../core/records';
import { mode } from '../../core/types';
import { PanelManager } from '../../panels/PanelManager';
import { state } from '../../state/state';
import { logOut } from '../../systems/logOut';
import { beginStep } from '../../systems/progress';
import { StateManager } from '../../systems/StateManager';
import { getLiveWish } from './LiveWish';

/**
 * The tests count on the first layout having one panel and the second having four. Either may be
 * undefined to the type checker, hence the conditions around their use.
 */
const [one, four] = layouts;
const { normal } = digitalPtzTypes;

// The panels live as long as the page, so all tests share them.
new StateManager();
const container = document.createElement('div');
document.body.append(container);
new PanelManager({ container });

// The wish acts only in live mode, and a test may have left another one. Ending the wish first
// keeps the empty list that follows from completing anything.
beforeEach(() => {
  publish('modeChange', mode.live);
  onTestFinished(() => {
    getLiveWish().end();
    list([]);
  });
});

/** What each panel holds, by name, or else says. */
const seen = () =>
  state.currentPanelItems.items.map((item, panel) =>
    item !== -1 && 'name' in item
      ? item.name
      : (container.children[panel]?.textContent.match(/Connecting.*|Not.*/)?.[0] ?? ''),
  );

/** @param slots each panel's system and camera, such as "1/5" */
function createView(slots: readonly string[], name = 'Yard', layout = four): View {
  // The position in the list is the panel, so an empty string leaves a gap without moving the
  // rest: ['1/5', '1/6', '', '2/7'] fills panels 0, 1 and 3.
  const items = slots.flatMap((slot, panel) => {
    const [systemId, id] = slot.split('/');
    return systemId ? new ViewSlotItem(id, null, Camera, panel, null, systemId) : [];
  });
  // Views made here share their last argument, so a changed one passes for the same stored view.
  // Tests that need different views assign another id afterwards.
  return new View(name, null, items, layout?.length, layout, -1, null, '', 'the same');
}

const list = (systems: SystemRecord[], ...views: View[]) => publish('serversViewsLoaded', systems, views, []);

/** The cameras of a system have come. */
function load(system: SystemRecord, ...cameras: number[]): void {
  // The cameras have to be there before the step is announced: for a system that counts as loaded,
  // a camera that isn't found may be reported as missing instead of awaited.
  system.cameras = cameras.map((id) => new Camera(system.server, id, undefined, `Camera ${id}`));
  system.loaded = true;
  beginStep(system, 'loaded');
}

/** A view whose first camera is there, while the system of the others is still being loaded. */
function showHalf() {
  const there = addSystem('1', { cameras: [5, 6] });
  const late = addSystem('2', { progress: 'loading' });
  const view = createView(['1/5', '2/7', '2/8', '2/9']);
  list([there], view);
  getLiveWish().show(view);
  const coming = 'Connecting to System 2…';
  expect(seen()).toEqual(['Camera 5', coming, coming, coming]);
  // Recording starts only now, so the viewSet from showing the view isn't among the messages that
  // the tests compare.
  return { there, late, coming, seenOf: record('viewSet', 'viewRemoved') };
}

test('a view is completed by the system that was late, and not while a search has the panels', () => {
  const { late, seenOf } = showHalf();
  publish('modeChange', mode.search);
  if (one) publish('changePanelLayout', one);
  // Nothing is filled outside live mode, but the three items go on waiting. The return to live
  // mode looks for them again and finds them.
  load(late, 7, 8, 9);
  expect(seen()).toEqual(['']);
  publish('modeChange', mode.live);
  expect(seen()).toEqual(['Camera 5', 'Camera 7', 'Camera 8', 'Camera 9']);
  expect(seenOf).toEqual([]);
});

test('a view is heard as soon as the system of its microphone is known', () => {
  const { there, late } = showHalf();
  const heard = record('attachAudioInput');
  const microphone = new AudioDevice(late.server, 3);
  late.audio = [microphone];
  const sound = new ViewAudioInputInfo('3', late.server);
  list([there, late], Object.assign(createView(['1/5', '2/7', '2/8', '2/9']), { audioInput: sound }));
  publish('serverAudioInputsLoaded', late);
  // Both the list and the loaded inputs make the wish look for the sound. It forgets the awaited
  // input before attaching it, so one message is expected. Ids are compared as text, so '3' finds
  // device 3.
  expect(heard).toEqual([['attachAudioInput', microphone]]);
});

test('who changes some panels of a view ends it for them alone', () => {
  const { there, late, coming, seenOf } = showHalf();
  publish('detachItemPanel', 0);
  publish('attachItemPanel', 1, there.cameras[1] ?? -1);
  expect(seen()).toEqual(['', 'Camera 6', coming, coming]);
  list([there], createView(['1/5', '1/5', '1/5', '1/5']));
  load(late, 7, 8, 9);
  expect(seen()).toEqual(['', 'Camera 6', 'Camera 8', 'Camera 9']);
  // Two panels were changed by hand, but the view is removed once, since after the first change
  // none is shown. The list published later is therefore not followed either.
  expect(seenOf).toEqual([['viewRemoved']]);
});

test.each([
  { way: 'a picture onto a panel that waits', target: 1, from: 0 },
  { way: 'a panel that waits onto a picture', target: 0, from: 1 },
])('who drags $way has the two change places, with what was waited for', ({ target, from }) => {
  const { there, late, coming } = showHalf();
  const shown = [there.cameras[0], undefined];
  // The item for camera 7 waits in panel 1 at first. Once Camera 5 has taken that panel, the wish
  // moves the item to the other panel of the swap, which is 0 in both cases.
  publish('swapPanelItems', target, shown[target], from, shown[from]);
  expect(seen()).toEqual([coming, 'Camera 5', coming, coming]);
  load(late, 7, 8, 9);
  expect(seen()).toEqual(['Camera 7', 'Camera 5', 'Camera 8', 'Camera 9']);
});

test('a digital-PTZ view that waits begins with its own settings of the stored view, in whichever panel it does', async () => {
  const { there, late } = showHalf();
  const slots = [
    new ViewSlotItem('5', null, Camera, 0, null, '1'),
    new ViewSlotItem('7', null, Camera, 1, normal, '2'),
  ];
  const view = new View('Lobby', null, slots, 4, four);
  list([there], view);
  getLiveWish().show(view);
  publish('swapPanelItems', 1, undefined, 0, there.cameras[0]);
  const asked = vi.spyOn(Camera.prototype, 'createDigitalPtzCamera').mockReturnValue();
  onTestFinished(() => asked.mockRestore());
  late.server.sessionId = 'one';
  late.cameras = [Object.assign(new Camera(late.server, 7), { digitalPtzTypes: [normal] })];
  late.loaded = true;
  beginStep(late, 'loaded');
  // The view now starts in panel 0, yet its settings are those of slot 1, because the waiting item
  // keeps its slotIndex when it moves. The call comes asynchronously, hence the polling.
  await expect.poll(() => asked.mock.lastCall?.slice(3)).toEqual([view, 1]);
});

test('what somebody changes in a view reaches the panels that wait, and takes nothing from the others', () => {
  const { there, late, seenOf } = showHalf();
  const changed = createView(['1/6', '1/6', '2/9'], 'Garden', one);
  list([there, late], changed);
  // Panel 0 has a picture and keeps it, although the view now has camera 6 there. Panel 1 waited
  // for 7 and gets 6 at once, panel 2 waits for 9 instead of 8, and panel 3 is no longer in the
  // view. The four panels stay, although the changed view has another layout.
  expect(seen()).toEqual(['Camera 5', 'Camera 6', 'Connecting to System 2…', '']);
  load(late, 7, 8, 9);
  list([there, late]);
  expect(seen()).toEqual(['Camera 5', 'Camera 6', 'Camera 9', '']);
  expect(seenOf).toEqual([['viewSet', changed]]);
});

test.each(['the view', 'the cameras'])(
  'a camera that was exchanged in a view makes room for the new one once it is gone, be %s listed first',
  (first) => {
    const there = addSystem('1', { cameras: [5, 6] });
    const view = createView(['1/5', '1/6']);
    list([there], view);
    getLiveWish().show(view);
    const steps = [
      () => list([there], createView(['1/7', '1/6'])),
      () => {
        there.cameras = [...there.cameras.slice(1), new Camera(there.server, 7, undefined, 'Camera 7')];
        publish('serverCamerasUpdated', there.server, there.cameras);
      },
    ];
    const [one, other] = first === 'the view' ? steps : steps.toReversed();
    one?.();
    // One step alone changes nothing: either camera 5 is still listed, or the view doesn't name a
    // camera yet that could replace it.
    expect(seen()).toEqual(['Camera 5', 'Camera 6', '', '']);
    other?.();
    expect(seen()).toEqual(['Camera 7', 'Camera 6', '', '']);
  },
);

test('a view is followed also when somebody puts a camera of another system into its first panel', () => {
  const { there, late, seenOf } = showHalf();
  const changed = createView(['2/7', '2/7', '1/6', '2/9']);
  list([there, late], changed);
  expect(seenOf).toEqual([['viewSet', changed]]);
  expect(seen()[2]).toBe('Camera 6');
});

test('a view comes back by its name once all of its systems have listed theirs, and leaves the pictures that are right', () => {
  const there = addSystem('1', { cameras: [5, 6] });
  const late = addSystem('2', { progress: 'loading' });
  getLiveWish().show(createView(['1/5', '1/5', '1/6', '2/7']));
  const changes = record('panelAttachedItem', 'panelDetachedItem');
  list([there], Object.assign(createView(['1/6']), { id: 'of the same name' }));
  // System 2 hasn't listed its views yet and might have one of the same name, so the match has to
  // wait.
  expect(changes).toEqual([]);
  load(late, 7);
  list([there, late], Object.assign(createView(['1/5', '1/6', '', '2/7']), { id: 'another' }));
  expect(seen()).toEqual(['Camera 5', 'Camera 6', '', 'Camera 7']);
  expect(changes.map(([, panel]) => panel)).not.toContain(0);
});

const [yard, gate, roof] = ['Yard', 'Gate', 'Roof'].map((id) => new ViewFolder(id));

// The value of found is the index of the stored view expected to come back; without it, none may.
// The stored views lie in the folders yard and gate, in this order, so roof matches neither. The
// second case shows that the folder outweighs the cameras.
test.each([
  { title: 'whose cameras the address has', wanted: ['1/6'], stored: [['1/5'], ['1/6']], found: 1 },
  { title: 'whose folder it has', wanted: ['1/6'], folder: yard, stored: [['1/5'], ['1/6']], found: 0 },
  { title: 'of its system', wanted: ['1/7'], stored: [['2/5'], ['1/6']], found: 1 },
  { title: 'that is certain: none of several', wanted: ['1/7'], stored: [['1/5'], ['1/6']] },
  { title: 'that is certain: none of two alike', wanted: ['1/5'], stored: [['1/5'], ['1/5']] },
  {
    title: 'that is certain: none in other folders',
    wanted: ['1/5'],
    folder: roof,
    stored: [['1/5'], ['1/6']],
  },
])('of the views with one name, the one comes back $title', ({ wanted, folder = null, stored, found }) => {
  const systems = [addSystem('1', { cameras: [5, 6, 7] }), addSystem('2', { cameras: [5] })];
  const views = stored.map((slots, index) =>
    Object.assign(createView(slots), { id: `${index}`, folder: [yard, gate][index] }),
  );
  const set = record('viewSet');
  getLiveWish().show(Object.assign(createView(wanted), { folder }));
  const before = seen();
  list(systems, ...views);
  expect(set).toEqual(found === undefined ? [] : [['viewSet', views[found]]]);
  if (found === undefined) expect(seen()).toEqual(before);
});

test('a log-out takes what a view has shown of the system, until that is connected again', async () => {
  const { late, coming, seenOf } = showHalf();
  publish('serverLoggedOut', late); // as at the start, where it was never connected
  // Everything from system 2 was still waiting, so this log-out takes nothing away and the view
  // stays.
  expect(seenOf).toEqual([]);
  load(late, 7);
  expect(seen()).toEqual([
    'Camera 5',
    'Camera 7',
    'Not available on System 2.',
    'Not available on System 2.',
  ]);
  // Camera 7 has been shown by now, so this log-out does end the view. The two panels that lacked
  // their cameras stop waiting as well and lose their notices.
  logOut(late);
  expect(seen()).toEqual(['Camera 5', '', '', '']);
  expect(seenOf.slice(0, 1)).toEqual([['viewRemoved']]);
  beginStep(late, 'loggingIn');
  await expect.poll(seen).toEqual(['Camera 5', coming, coming, coming]);
  load(late, 7, 8, 9);
  expect(seen()).toEqual(['Camera 5', 'Camera 7', 'Camera 8', 'Camera 9']);
});

test('what was arranged by hand comes back with its system, but not where the user has put something else', async () => {
  const there = addSystem('1', { cameras: [5] });
  const away = addSystem('2', { cameras: [7, 8, 9] });
  if (four) publish('changePanelLayout', four);
  const [gate] = there.cameras;
  for (const [panel, camera] of [...away.cameras, ...there.cameras].entries())
    publish('attachItemPanel', panel, camera);
  publish('modeChange', mode.configuration);
  // The log-out happens while another mode hides the live panels, and they still have to be empty
  // on return.
  logOut(away);
  publish('modeChange', mode.live);
  expect(seen()).toEqual(['', '', '', 'Camera 5']);
  expect(state.awaited.items).toEqual(new Map()); // the panels say nothing of it
  if (gate) publish('attachItemPanel', 1, gate);
  load(away, 7, 8, 9);
  // Cameras 7 and 9 return to panels 0 and 2, while panel 1 keeps the Camera 5 that was put there
  // in the meantime.
  await expect.poll(seen).toEqual(['Camera 7', 'Camera 5', 'Camera 9', 'Camera 5']);
});
