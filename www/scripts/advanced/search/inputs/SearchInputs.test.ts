/*
 * Drives the tree of search cameras and microphones in a browser: clicks and published events go
 * in, and ticked rows, bold rows and searchInputsSelected events come out. One widget and one
 * state serve the whole run, so each test loads systems of its own and logs them out at the end,
 * which takes their ticks away. Rows are redrawn later than the event that changes them, hence the
 * polling, while the published choice can be checked at once.
 */
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import * as KZWEB2 from '../../../api-v2';
import { addSystem } from '../../address/testing/addSystem';
import { record } from '../../address/testing/record';
import { publish } from '../../core/bus';
import type { SystemRecord } from '../../core/records';
import { mode, searchMode, sidebar, sort } from '../../core/types';
import { state } from '../../state/state';
import { StateManager } from '../../systems/StateManager';
import { tellSearched } from '../../systems/testing/tellSearched';
import { SearchCameraList } from '../SearchCameraList';

// The widget lives as long as the page, so all tests share it.
const node = document.createElement('div');
document.body.append(node);
new StateManager();
new SearchCameraList({ node });
publish('sortSidebarSection', mode.search, sidebar.cameras, sort.AtoZ); // as it is restored at the start
publish('modeChange', mode.search);

beforeEach(() => publish('searchModeChange', searchMode.timeline));

const row = (name: string) => page.getByRole('treeitem', { name, exact: true });
const ticked = () =>
  [...node.querySelectorAll('.searchInput[aria-checked=true]')].map((element) => element.textContent.trim());
const bold = () => [...node.querySelectorAll('.srch-disp')].map((element) => element.textContent.trim());

/** A system that logs out when the test is over, with cameras of these names and a microphone. */
function load(id: string, names: readonly string[]): SystemRecord {
  // Ids start at 1 in every system, so the first cameras of two systems share an id and are told
  // apart by their server.
  const system = addSystem(id, { cameras: names.map((_, index) => index + 1) });
  for (const [index, camera] of system.cameras.entries()) {
    // Without a supported format the row would be disabled, and a press on the group would pass
    // over the camera.
    Object.assign(camera, { name: names[index], formats: ['jpeg'] });
  }
  system.audio.push(new KZWEB2.AudioDevice(system.server, 1, `Microphone ${id}`, true, true));
  publish('loadedServersChanged', [system]);
  return system;
}

const logOut = (...systems: SystemRecord[]) => {
  for (const system of systems) publish('serverLoggedOut', system);
};

test('a search has the inputs of one system, which the ids of another never name', async () => {
  const first = load('1', ['Gate', 'Dock']);
  const second = load('2', ['Mill']);
  const seen = record('searchInputsSelected');

  await row('Microphone 1').click();
  expect(seen.at(-1)).toEqual(['searchInputsSelected', [], first.audio]);
  await row('Mill').click(); // sound alone holds no system
  expect(seen.at(-1)).toEqual(['searchInputsSelected', second.cameras, []]);
  // A ticked camera holds the search for its system, so the other system is locked until Mill is
  // unticked below.
  await expect.element(row('System 1')).toHaveAttribute('aria-disabled', 'true');
  await expect.element(row('System 1')).toHaveAttribute('aria-expanded', 'false');
  await expect.poll(ticked).toEqual(['Mill']);

  await row('Mill').click();
  await expect.element(row('Dock')).toBeVisible();
  // Both systems have a group of that name, and the first one belongs to System 1. Its cameras are
  // chosen in the order of their rows, Dock before Gate.
  await row('Cameras').first().click();
  expect(seen.at(-1)).toEqual(['searchInputsSelected', [first.cameras[1], first.cameras[0]], []]);
  logOut(first);
  expect(seen.at(-1)).toEqual(['searchInputsSelected', [], []]);
  logOut(second);
});

test('sixteen inputs fit into a search, and a group passes over what no panel can show', async () => {
  const names = Array.from({ length: 18 }, (_, index) => `Camera ${String.fromCharCode(65 + index)}`);
  const system = load('1', names);
  const [first] = system.cameras;
  // Camera A can't be shown, which leaves the group 17 cameras, B to R, one more than fits.
  if (first) first.formats = [];
  const seen = record('searchInputsSelected');

  await row('Cameras').click();
  await expect.element(page.getByText('You can only search up to 16 inputs.')).toBeVisible();
  await page.getByRole('button', { name: 'OK' }).click();
  // B to Q are in and R found no room: 16 of 17, hence the mixed tick.
  expect(seen.at(-1)?.[1]).toEqual(system.cameras.slice(1, 17));
  await expect.element(row('Cameras')).toHaveAttribute('aria-checked', 'mixed');

  // The row is disabled, so the click has to be forced. It must not publish another choice.
  await row('Camera A').click({ force: true });
  expect(seen).toHaveLength(1);
  // Taking out B leaves 15, and so R fits as the sixteenth.
  await row('Camera B').click();
  await row('Camera R').click();
  await expect.element(row('Camera R')).toHaveAttribute('aria-checked', 'true');

  // Only B is missing, and it has no room, so this press can add nothing. It takes away the ticks
  // of the group instead, and shows no alert.
  await row('Cameras').click(); // nothing more fits
  await expect.poll(ticked).toEqual([]);
  expect(page.getByRole('alertdialog').elements()).toEqual([]);
  logOut(system);
});

test('thumbnails show one camera, and each kind of search keeps its own', async () => {
  const system = load('1', ['Dock', 'Gate', 'Roof']);
  await row('Dock').click();
  await row('Gate').click();
  publish('searchModeChange', searchMode.thumbnail);
  await expect.poll(ticked).toEqual([]);
  await row('Gate').click();
  await row('Roof').click();
  await expect.poll(ticked).toEqual(['Roof']);
  // Each camera of the group replaces the one before, which ends at Roof again. Since that adds
  // nothing to what was ticked, the press clears it.
  await row('Cameras').click();
  await expect.poll(ticked).toEqual([]);
  publish('searchModeChange', searchMode.timeline);
  await expect.poll(ticked).toEqual(['Dock', 'Gate']);
  logOut(system);
});

test('a kind of search that turns to another system leaves the other kind its cameras and its sound', async () => {
  const first = load('1', ['Dock', 'Gate']);
  const second = load('2', ['Mill', 'Silo']);
  const [mill] = second.cameras;
  if (!mill) throw new Error('The system has no cameras.');
  await row('Dock').click();
  await row('Microphone 1').click();
  const seen = record('searchInputsSelected');
  // Once by a click of the user, and once by a search that is asked for elsewhere. Both must leave
  // Microphone 1 to the timeline, whose camera Dock is on the same system.
  for (const turn of [
    () => row('Mill').click(),
    () =>
      publish('retrieveSearchMetadata', second.server, [mill], second.audio, new Date(0), new Date(1), false),
  ]) {
    publish('searchModeChange', searchMode.thumbnail);
    await turn();
    await expect.poll(ticked).toContain('Mill');
    // It is still remembered, but beside Mill only the microphones of Mill's system count.
    expect(ticked()).not.toContain('Microphone 1');
    publish('searchModeChange', searchMode.timeline);
    expect(seen.at(-1)).toEqual(['searchInputsSelected', [first.cameras[0]], first.audio]);
    await expect.poll(ticked).toEqual(['Dock', 'Microphone 1']);
  }
  logOut(first, second);
});

test('whoever asks for a search chooses its inputs, and its answer makes them bold and changes no choice', async () => {
  const system = load('1', ['Dock', 'Gate', 'Roof']);
  const [dock, gate] = system.cameras;
  if (!dock || !gate) throw new Error('The system has no cameras.');
  await row('Roof').click();
  publish('retrieveSearchMetadata', system.server, [dock, gate], [], new Date(0), new Date(1), false);
  await expect.poll(ticked).toEqual(['Dock', 'Gate']);
  expect(bold()).toEqual([]);
  await row('Gate').click();
  // The answer names Gate alone, which the user has just unticked: bold follows the answer, and
  // ticks follow the user.
  tellSearched([dock, gate], { areSelected: [false, true] });
  await expect.poll(bold).toEqual(['Gate']);
  expect(ticked()).toEqual(['Dock']);
  // The present search has these two cameras already, so a new time range for it doesn't tick Gate
  // again.
  publish('retrieveSearchMetadata', system.server, [dock, gate], [], new Date(0), new Date(2), false); // as a zoom does
  await Promise.resolve();
  expect(ticked()).toEqual(['Dock']);

  const seen = record('searchInputsSelected');
  // Kept aside, since the first round replaces the list in the record.
  const { cameras } = system;
  for (const { listed, chosen } of [
    { listed: [gate], chosen: [] }, // the other one is switched off
    { listed: cameras, chosen: [dock] },
  ]) {
    // The record changes before the event, because the widget looks up there what is listed. Dock
    // is remembered while it is missing, and so its tick comes back with it.
    system.cameras = listed;
    publish('serverCamerasUpdated', system.server, listed);
    expect(seen.at(-1)).toEqual(['searchInputsSelected', chosen, []]);
    await expect.poll(ticked).toEqual(chosen.map(({ name }) => name));
  }
  logOut(system);
});

test('cameras that are gone leave their room in the search to others', async () => {
  const names = Array.from({ length: 16 }, (_, index) => `Old ${index}`);
  const system = load('1', names);
  await row('Cameras').click();
  await expect.poll(ticked).toHaveLength(16);
  const gate = new KZWEB2.Camera(system.server, 99, undefined, 'Gate');
  gate.formats = ['jpeg'];
  system.cameras = [gate];
  publish('serverCamerasUpdated', system.server, system.cameras);
  // Ticks of cameras that are no longer listed are dropped before the press counts, so the 16 old
  // ones don't use up the limit.
  await row('Gate').click();
  await expect.poll(ticked).toEqual(['Gate']);
  logOut(system);
});

test('a microphone says that its sound is missing, as long as the search plays it', async () => {
  const system = load('1', ['Gate']);
  const [microphone] = system.audio;
  if (!microphone) throw new Error('The system has no microphone.');
  onTestFinished(() => {
    state.audioInput = undefined;
    logOut(system);
  });
  // The search doesn't play this microphone yet, so its name stays without a note.
  publish('audioInputInterrupted', microphone, 'Paused'); // that of live mode
  await expect.element(row('Microphone 1')).toBeVisible();
  // The note appears only while the interrupted microphone is the very object in state.audioInput.
  state.audioInput = microphone;
  publish('audioInputInterrupted', microphone, 'Paused');
  await expect.element(row('Microphone 1 - (Paused)')).toBeVisible();
  publish('audioInputAttached', microphone);
  await expect.element(row('Microphone 1')).toBeVisible();
});
