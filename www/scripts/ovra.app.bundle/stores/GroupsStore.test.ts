/*
 * Tests how the groups of several recorders are merged by path, when they are forgotten, and which
 * ids are refused. Each test starts from an emptied store, lists groups through the fetch action
 * and reads the merged list back as path, name and number of items.
 */
import { beforeEach, expect, test } from 'vitest';
import { listRecorders } from '../../../../test/browser/knownRecorders';
import { watchLog } from '../../../../test/browser/watchLog';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import GroupsActions from '../actions/GroupsActions';
import ServerActions from '../actions/ServerActions';
import { ListSortTypes } from '../libs/SortUtils';
import { GroupItemTypes } from '../types/GroupTypes';
import { ServerLoginTypes } from '../types/ServerLoginTypes';
import { getServerKey } from '../types/StoreUtils';
import GroupsStore from './GroupsStore';

beforeEach(() => ApplicationActions.resetAllData());

/** Has a recorder list groups of one camera each, by their ids. The name is that of the recorder. */
function listGroups(server: KZWEB2.Server, ...ids: readonly string[]) {
  const items = [new KZWEB2.GroupItemInfo(771, '', GroupItemTypes.camera)];
  const groups = ids.map((id) => new KZWEB2.Group(id, server.name, '', 3, items));
  GroupsActions.fetchGroupsSuccess(server, groups);
}

const listed = () => GroupsStore.getAllGroups().map(({ path, name, items }) => [path, name, items.length]);

test('groups of the same path are one, whatever the session, until a recorder goes or gets another log-in', () => {
  const [gate, yard] = listRecorders(2) as [KZWEB2.Server, KZWEB2.Server];
  listGroups(gate, '0x1f_/Site/Lobby', '1a2b-3c_/site/Lobby');
  listGroups(yard, '2_/Site/Lobby', '2_/a_b');

  expect(listed()).toEqual([
    ['/Site/Lobby', 'Recorder 0', 2],
    ['/site/Lobby', 'Recorder 0', 1],
    ['/a_b', 'Recorder 1', 1],
  ]);
  const [shared] = GroupsStore.getAllGroups();
  const keys = [gate, yard].map((server) => `${getServerKey(server)}|771`);
  expect(shared?.items.map(({ key }) => key)).toEqual(keys);
  expect(GroupsStore.getAllGroups()[0]).toBe(shared);

  const settings = { username: '', password: '', loginType: ServerLoginTypes.none };
  // New settings drop what `gate` had listed: the shared group is built anew from `yard` alone,
  // with its name and one item, and '/site/Lobby' is gone.
  ServerActions.updateServerSettings({ server: gate, ...settings });
  expect(listed()).toEqual([
    ['/Site/Lobby', 'Recorder 1', 1],
    ['/a_b', 'Recorder 1', 1],
  ]);
  ServerActions.disableServer(yard);
  expect(listed()).toEqual([]);
});

test('a group with an id of another form is left out, and the log names its path once for each fetch', async () => {
  const [gate] = listRecorders(1) as [KZWEB2.Server];
  const readLog = await watchLog('Groups');
  // The pattern wants lower-case hex digits or dashes and then an underscore: 'A1B2_' has
  // capitals, '_' has nothing in front, and 'secret' has no underscore at all. The last is logged
  // with an empty path, because all before the first slash is cut off.
  listGroups(gate, 'A1B2_/Upper', '/None', '_/Empty', 'secret', '7_/Lobby');
  // Reading in every order must add no line to the log, as the ids are checked when they are
  // fetched.
  for (const sort of Object.values(ListSortTypes)) GroupsStore.getAllGroups(sort);

  expect(listed()).toEqual([['/Lobby', 'Recorder 0', 1]]);
  const warning = 'encountered unparsable id while merging groups';
  expect(await readLog()).toEqual(['/Upper', '/None', '/Empty', ''].map((path) => `${warning} ${path}`));
});
