/*
 * Drives the store through its actions and checks what its state and getters show afterwards. The
 * first test fills the list choices, lets one owner change and compares the whole selection, so a
 * choice that should have stayed is checked along with those that should fall back. The others
 * follow one form through its life and check what gets into storage. All of them use the same
 * store instance, which is why it is reset after each test.
 */
import { afterEach, expect, test } from 'vitest';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import UiStateActions from '../actions/UiStateActions';
import { FormTypes } from '../types/FormTypes';
import { ServerLoginTypes } from '../types/ServerLoginTypes';
import UiStateStore from './UiStateStore';

afterEach(() => ApplicationActions.resetAllData());

const id = FormTypes.serverLoginEdit;
const service = Object.assign(new KZWEB2.Service('http://gate.example'), { slug: 'k3' });
const gate = new KZWEB2.Server(service, 'Gate', '1');
/**
 * The values lie close together on purpose: 'k31/1/' begins with 'k3', and 'k3/12/' begins with
 * 'k3/1', so comparing bare beginnings would reset choices of other owners. 'recent' belongs to no
 * owner and has to survive every case.
 */
const SELECTED = { gate: 'k3/1/', yard: 'k3/12/', service: 'k3', foreign: 'k31/1/', recent: 'recent' };

test.each([
  { what: 'a recorder is disabled', act: () => ServerActions.disableServer(gate), changed: { gate: 'all' } },
  {
    what: 'a web service is deleted',
    // Takes the choice of the service itself and those of both its recorders, but not that of
    // 'k31'.
    act: () => ServiceActions.deleteService(service),
    changed: { gate: 'all', yard: 'all', service: 'all' },
  },
  { what: 'a recorder is logged out', act: () => ServerActions.performLogout(gate, ServerLoginTypes.none) },
  { what: 'a recorder gets another log-in', act: () => ServerActions.disconnectServer(gate) },
  { what: 'a recorder has left its web service', act: () => ServerActions.dropServer(gate) },
  { what: 'a web service gets another address', act: () => ServiceActions.disableService(service) },
])('when $what, the choices of lists change to $changed', ({ act, changed = {} }) => {
  for (const [id, selected] of Object.entries(SELECTED)) UiStateActions.setListSelection({ id, selected });
  act();
  // Cases without `changed` expect every choice untouched, since the recorder or service is still
  // known there.
  expect(UiStateStore.getState().listSelection).toEqual({ ...SELECTED, ...changed });
});

test('a form is dirty from its first change until it is reset, and empty once it is cleared', () => {
  const errors = { name: 'Too short.' };
  UiStateActions.createForm({ id, data: { name: '' } });
  // An explicit `false` has to win over the store's default, which marks a changed form as dirty.
  UiStateActions.setForm({ id, data: { name: 'a' }, errors, isDirty: false });
  expect(UiStateStore.getForm(id).isDirty).toBe(false);
  UiStateActions.setForm({ id, data: { name: 'ab' }, errors });
  expect(UiStateStore.getForm(id)).toEqual({ data: { name: 'ab' }, errors, isDirty: true });

  // Resetting drops the errors as well, though only data is passed.
  UiStateActions.resetForm({ id, data: { name: '' } });
  expect(UiStateStore.getForm(id)).toEqual({ data: { name: '' }, errors: {}, isDirty: false });
  UiStateActions.clearForm(id);
  expect(UiStateStore.getForm(id)).toEqual({ data: {}, errors: {}, isDirty: false });
});

test('only the selections of lists are stored, backed up and read back', () => {
  const listSelection = { cameras: 'live' };
  // The number under `doors` is no valid choice and gets dropped, and a stored `fullscreen` is
  // ignored.
  UiStateActions.loadStorageData({ listSelection: { ...listSelection, doors: 5 }, fullscreen: true });
  expect(UiStateStore.getFullScreen()).toBe(false);

  UiStateActions.setFullScreen(true);
  UiStateActions.createForm({ id, data: { password: 'secret' } });
  expect(UiStateStore.toStorageData()).toEqual({ listSelection });
  expect(UiStateStore.toExportData()).toEqual({ listSelection });
});
