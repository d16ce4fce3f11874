/*
 * Checks how the lists of cases from two recorders are merged by guid, and how the result follows
 * a new list and a disabled recorder.
 */
import { beforeEach, expect, test } from 'vitest';
import { listRecorders } from '../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import BookmarkingActions from '../actions/BookmarkingActions';
import ServerActions from '../actions/ServerActions';
import BookmarkingStore from './BookmarkingStore';

beforeEach(() => ApplicationActions.resetAllData());

test('a case on several recorders is one, with the bookmarks of those that are in use', () => {
  const [gate, yard] = listRecorders(2) as [KZWEB2.Server, KZWEB2.Server];
  const list = (server: KZWEB2.Server, ...cases: readonly (readonly [guid: string, count: number])[]) =>
    BookmarkingActions.fetchCasesSuccess(
      server,
      cases.map(([guid, count]) => new KZWEB2.Case([server], guid, 'Fence', '', count)),
    );
  const getCases = () =>
    BookmarkingStore.getCases().map(({ guid, servers, count }) => [guid, servers.length, count]);

  list(gate, ['a', 3]);
  list(yard, ['b', 1], ['a', 4]);
  // Case "a" is on both recorders: 3 + 4 = 7.
  expect(getCases()).toEqual([
    ['a', 2, 7],
    ['b', 1, 1],
  ]);
  list(yard, ['a', 5]);
  // The new list replaces the yard's old one, so "b" is gone. The sum is 3 + 5 = 8; had merging
  // altered the stored case, it would be 7 + 5 = 12.
  expect(getCases()).toEqual([['a', 2, 8]]);
  ServerActions.disableServer(gate);
  expect(getCases()).toEqual([['a', 1, 5]]);
});
