/*
 * Tests how the user's choices travel between the shared state, localStorage and the token vault.
 * A test usually puts text into localStorage, publishes messages such as restoreSavedUiState or
 * serverLoaded, and then checks the state or the stored text. StateManager takes part by copying
 * the lists of retrieveLocalStorage into the state. One UiState and one StateManager serve all
 * tests, so their state carries over, and the test that removes everything has to stay last,
 * because nothing is stored after it.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { addSystem } from '../address/testing/addSystem';
import { publish, subscribe } from '../core/bus';
import { state } from '../state/state';
import { StateManager } from './StateManager';
import { tokenVault } from './tokenVault';
import { UiState } from './UiState';

/** One of each, as on the page: neither ever ends, so each test connects systems of its own. */
new UiState();
new StateManager();
// No test starts before the vault is open.
await tokenVault.open();

/**
 * The name of the message is also the key in localStorage. What is stored there is an array like
 * the arguments of the message, so the choices are its first element.
 */
const KEY = 'updateLocalStorage';
const readStored = () => JSON.parse(localStorage.getItem(KEY) ?? 'null');

beforeEach(() => {
  localStorage.clear();
  // Clearing the storage alone would leave the ids of the previous test in the state. Settings are
  // not reset here.
  publish('retrieveLocalStorage', { enabled: [], prompt: [], passthrough: [], autoLogin: [], token: [] });
});

const none = { enabled: [], prompt: [], passthrough: [], autoLogin: [], token: [] };

// In the case with mixed values, the number 2 becomes '2', null and the object are dropped, and
// the second '1' counts once. A prompt that is text instead of a list gives an empty list, as does
// a list that is missing.
test.each([
  { stored: 'no JSON', text: '[{"enabled":["1"', choices: none },
  { stored: 'no list', text: '{"0":{"enabled":["1"]}}', choices: none },
  { stored: 'nothing', text: '[null]', choices: none },
  {
    stored: 'a list that is missing, one of the wrong kind, and ids as numbers',
    text: JSON.stringify([
      { enabled: ['1', 2, null, {}, '1'], prompt: 'all', token: [{ serverId: 3 }, 'x'] },
    ]),
    choices: { ...none, enabled: ['1', '2'] },
  },
  {
    stored: 'an entry whose token the vault lacks',
    text: JSON.stringify([{ enabled: ['1'], token: [{ serverId: '1', username: 'guard' }] }]),
    choices: { ...none, enabled: ['1'] },
  },
])('of stored choices that hold $stored, the rest counts', ({ text, choices }) => {
  localStorage.setItem(KEY, text);
  publish('restoreSavedUiState');
  expect(state.localStorageInfo).toMatchObject(choices);
});

test('settings take over what has their type, and names that lead out of them do nothing', () => {
  // Written as JSON text because an object literal would take __proto__ as its prototype, while
  // JSON.parse makes it an ordinary property that reaches the code under test.
  const settings = `{"videoPanel":{"useSoftwareDecoding":true},"quickReplay":{"newTab":"yes","__proto__":{"isBad":1}},
    "__proto__":{"isBad":1},"constructor":{"prototype":{"isBad":1}}}`;
  localStorage.setItem(KEY, `[{"settings":${settings}}]`);
  publish('restoreSavedUiState');
  // The text 'yes' is no boolean, so newTab stays false, and newWindow, which isn't stored, keeps
  // its value.
  expect(state.localStorageInfo.settings).toMatchObject({
    videoPanel: { useSoftwareDecoding: true },
    quickReplay: { newTab: false, newWindow: true },
  });
  // Had the names been followed to Object.prototype, every object would have isBad, even this
  // empty one.
  expect('isBad' in {}).toBe(false);
  expect('isBad' in state.localStorageInfo.settings.quickReplay).toBe(false);
});

test('a removed id stays removed, and a list keeps its place', () => {
  // Held from before the first restore, so the checks below also prove that the same array is
  // refilled.
  const { enabled } = state.localStorageInfo;
  localStorage.setItem(KEY, '[{"enabled":["1","2","3"]}]');
  publish('restoreSavedUiState');
  expect(enabled).toEqual(['1', '2', '3']);
  localStorage.setItem(KEY, '[{"enabled":["3"]}]');
  publish('restoreSavedUiState');
  expect(enabled).toEqual(['3']);
});

test('a token that lies in the open moves to the vault, and goes from there with its entry', async () => {
  const plain = { serverId: '1', username: 'guard', token: 'from-an-earlier-version' };
  localStorage.setItem(KEY, JSON.stringify([{ enabled: ['1'], token: [plain] }]));
  publish('restoreSavedUiState');
  expect(state.localStorageInfo.token).toEqual([plain]);
  // The entry may lose its token in storage only after the vault has taken it, so the test waits
  // before it saves.
  await tokenVault.settled();
  publish('updateLocalStorage', state.localStorageInfo);
  expect(readStored()[0].token).toEqual([{ serverId: '1', username: 'guard' }]);

  publish('restoreSavedUiState');
  expect(state.localStorageInfo.token).toEqual([plain]);

  // Saving without the entry also removes its token from the vault. The entry that is then stored
  // again by hand finds none, and the restore leaves it out.
  state.localStorageInfo.token.splice(0);
  publish('updateLocalStorage', state.localStorageInfo);
  localStorage.setItem(KEY, JSON.stringify([{ token: [{ serverId: '1', username: 'guard' }] }]));
  publish('restoreSavedUiState');
  expect(state.localStorageInfo.token).toEqual([]);
});

test('a system that is loaded takes no place from one that another window has just loaded', () => {
  // Stored directly and not restored, as if another window had done it: the state doesn't know of
  // '1', and saving '2' must still keep it.
  localStorage.setItem(KEY, '[{"enabled":["1"]}]');
  publish('serverLoaded', '2', true);
  expect(readStored()[0].enabled).toEqual(['1', '2']);
});

test('an entry whose token another window has yet to put into the vault stays stored', () => {
  const token = [{ serverId: '1', username: 'guard' }];
  localStorage.setItem(KEY, JSON.stringify([{ enabled: ['1'], token }]));
  // The restore leaves the entry out of the state, as the vault has no token for it. The save that
  // serverLoaded brings about must not take that as a removal.
  publish('restoreSavedUiState');
  publish('serverLoaded', '3', true);
  expect(readStored()[0]).toMatchObject({ enabled: ['1', '3'], token });
});

// An entry with a token but without an enabled id is a system that was disconnected. It stays if
// the server's user name matches the entry, here 'guard', and goes if that name is empty. Each
// case has its own id, since added systems remain listed.
test.each([
  { id: '6', by: 'stays when they connect it again', username: 'guard', kept: ['guard'] },
  { id: '7', by: 'ends when somebody gets in without it', username: '', kept: [] },
])('the log-in of whoever has disconnected a system $by', ({ id, username, kept }) => {
  addSystem(id, {}).server.username = username;
  const token = [{ serverId: id, username: 'guard', token: 'given' }];
  localStorage.setItem(KEY, JSON.stringify([{ enabled: [], token }]));
  publish('serverLoaded', id, true);
  publish('restoreSavedUiState');
  expect(state.localStorageInfo.enabled).toEqual([id]);
  expect(state.localStorageInfo.token.map((entry) => entry.username)).toEqual(kept);
});

test('while storage takes nothing, a restore leaves what was chosen since', () => {
  localStorage.setItem(KEY, '[{"enabled":["1"]}]');
  publish('restoreSavedUiState');
  // Replaced on the prototype, since assigning to localStorage.setItem would store an item of that
  // name instead.
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  // Covers the case that an expectation fails before the restore further down is reached.
  onTestFinished(() => full.mockRestore());
  publish('serverLoaded', '4', true);
  publish('restoreSavedUiState');
  // Storage still holds only '1', so a restore that went by it alone would lose '4'. The first
  // save that succeeds again, with '5', brings all three into storage.
  expect(state.localStorageInfo.enabled).toEqual(['1', '4']);
  full.mockRestore();
  publish('serverLoaded', '5', true);
  expect(readStored()[0].enabled).toEqual(['1', '4', '5']);
});

test('the page is arranged once, and each section is sorted as it was last', () => {
  const seen: unknown[] = [];
  const following = new AbortController();
  onTestFinished(() => following.abort());
  subscribe('sortSidebarSection', (...sorting) => seen.push(sorting), following.signal);
  publish('sidebarSectionSorted', 'live', 'cameras', 1);
  publish('sidebarSectionSorted', 'live', 'views', 1);
  publish('sidebarSectionSorted', 'live', 'cameras', 2);
  publish('leftNavSizeChange', 300);
  // A change published with false as its second argument isn't stored, so '[300]' remains.
  publish('leftNavSizeChange', 0, false);
  publish('restoreSavedUiState');
  expect(seen).toEqual([]);
  expect(localStorage.getItem('leftNavSizeChange')).toBe('[300]');
  // With a width of 0 the last width above it is stored as well. Publishing 0 twice shows that the
  // 300 isn't overwritten by the first 0.
  for (const _time of ['first', 'second']) publish('leftNavSizeChange', 0);
  expect(localStorage.getItem('leftNavSizeChange')).toBe('[0,300]');
  // Each section has one entry, and the later sorting of the cameras replaces the earlier one, 1
  // by 2.
  expect(localStorage.getItem('sidebarSectionSorted')).toBe('[["live","cameras",2],["live","views",1]]');
});

test('nothing is stored any more once everything was removed, and what others have stored stays', async () => {
  localStorage.setItem('settings', 'those of the mobile client');
  publish('leftNavSizeChange', 300);
  publish('clearLocalStorage');
  publish('leftNavSizeChange', 310);
  publish('serverLoaded', '9', true);
  // Polled because the removal may take a moment to finish. Neither the width nor the system
  // published after it may turn up.
  await expect.poll(() => ({ ...localStorage })).toEqual({ settings: 'those of the mobile client' });
});
