/*
 * Checks in which order the store hands out the triggers of two recorders, and that it hands out
 * one and the same array while nothing changes.
 */
import { beforeEach, expect, test } from 'vitest';
import { listRecorders } from '../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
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
  // The yard reports first, so that an order of arrival would put `a` in front and fail.
  listTriggers(yard, { a: 'siren' });
  listTriggers(gate, { T2: 'Lights', t10: 'Siren' });
  const idsBy = (sort?: Parameters<typeof SoftTriggerStore.getAllTriggers>[0]) =>
    SoftTriggerStore.getAllTriggers(sort).map(({ id }) => id);

  // Ids are compared as lower-case text, not as numbers: `t10` comes before `t2` because 1 comes
  // before 2.
  expect(idsBy()).toEqual(['t10', 'T2', 'a']);
  expect(idsBy(ListSortTypes.alphabetical)).toEqual(['T2', 'a', 't10']);
  expect(idsBy(ListSortTypes.reverseAlphabetical)).toEqual(['t10', 'a', 'T2']);
  // `toBe` asks for the same array, where `toEqual` would accept a fresh copy.
  expect(SoftTriggerStore.getAllTriggers()).toBe(SoftTriggerStore.getAllTriggers());
});
