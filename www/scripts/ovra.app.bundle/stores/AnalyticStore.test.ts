/*
 * Lists rules for two recorders and checks how the store merges, sorts and replaces them. Each
 * list is kept under its recorder's key, so a new one replaces only that recorder's rules, and a
 * disabled recorder takes its own along.
 */
import { beforeEach, expect, test } from 'vitest';
import { listRecorders } from '../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../api-v2';
import AnalyticActions from '../actions/AnalyticActions';
import ApplicationActions from '../actions/ApplicationActions';
import ServerActions from '../actions/ServerActions';
import { ListSortTypes } from '../libs/SortUtils';
import AnalyticStore from './AnalyticStore';

beforeEach(() => ApplicationActions.resetAllData());

test('the rules of all recorders come by name, each recorder with those that it has listed last', () => {
  const [gate, yard] = listRecorders(2) as [KZWEB2.Server, KZWEB2.Server];
  const list = (server: KZWEB2.Server, ...names: readonly string[]) =>
    AnalyticActions.fetchAnalyticRulesSuccess(
      server,
      names.map((name, id) => new KZWEB2.AnalyticRule(server, id, 1, null, name)),
    );
  const getNames = (sort?: Parameters<typeof AnalyticStore.getAnalyticRules>[0]) =>
    AnalyticStore.getAnalyticRules(sort).map(({ name }) => name);

  list(gate, 'gamma', 'Beta');
  list(yard, 'alpha');
  expect(getNames()).toEqual(['gamma', 'Beta', 'alpha']);
  // Case does not count: by character codes `Beta` would come before `alpha`.
  expect(getNames(ListSortTypes.alphabetical)).toEqual(['alpha', 'Beta', 'gamma']);
  expect(getNames(ListSortTypes.reverseAlphabetical)).toEqual(['gamma', 'Beta', 'alpha']);
  // The shorter list replaces the old one as a whole, so `gamma` is gone, while the other
  // recorder's `alpha` stays.
  list(gate, 'Beta');
  expect(getNames()).toEqual(['Beta', 'alpha']);
  ServerActions.disableServer(yard);
  expect(getNames()).toEqual(['Beta']);
});
