import { beforeEach, expect, test } from 'vitest';
import { listRecorders } from '../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import ServerActions from '../actions/ServerActions';
import SoftTriggerActions from '../actions/SoftTriggerActions';
import { ListSortTypes } from '../libs/SortUtils';
import SoftTriggerStore from './SoftTriggerStore';

beforeEach(() => ApplicationActions.resetAllData());

/** Has a recorder list triggers, each by its id and its name. */
function listTriggers(server: KZWEB2.Server, named: Readonly<Record<string, string>>) {
  const triggers = Object.entries(named).map(([id, name]) => new KZWEB2.Trigger(server, id, name));
  SoftTriggerActions.fetchSoftTriggersSuccess(server, triggers);
}

test('the triggers of all recorders come by place or by name, in the very same list until one changes', () => {
  const [gate, yard] = listRecorders(2) as [KZWEB2.Server, KZWEB2.Server];
  listTriggers(yard, { a: 'siren' });
  listTriggers(gate, { T2: 'Lights', t10: 'Siren' });
  const idsBy = (sort?: Parameters<typeof SoftTriggerStore.getAllTriggers>[0]) =>
    SoftTriggerStore.getAllTriggers(sort).map(({ id }) => id);

  expect(idsBy()).toEqual(['t10', 'T2', 'a']);
  expect(idsBy(ListSortTypes.alphabetical)).toEqual(['T2', 'a', 't10']);
  expect(idsBy(ListSortTypes.reverseAlphabetical)).toEqual(['t10', 'a', 'T2']);
  expect(SoftTriggerStore.getAllTriggers()).toBe(SoftTriggerStore.getAllTriggers());
});

test('a trigger that was switched on from here is known as such until it is switched off or its recorder goes', () => {
  const [gate] = listRecorders(1) as [KZWEB2.Server];
  listTriggers(gate, { 1: 'Siren' });
  const [softTrigger] = SoftTriggerStore.getAllTriggers();
  if (!softTrigger) throw new Error('A trigger was expected.');
  const { on, off } = KZWEB2.triggerState;
  const turn = (state: number) => SoftTriggerActions.setSoftTriggerState({ softTrigger, state });

  turn(on);
  listTriggers(gate, { 1: 'Siren' });
  expect(SoftTriggerStore.isUserToggled(softTrigger)).toBe(true);
  turn(off);
  expect(SoftTriggerStore.isUserToggled(softTrigger)).toBe(false);
  turn(on);
  ServerActions.disableServer(gate);
  expect(SoftTriggerStore.isUserToggled(softTrigger)).toBe(false);
});
