/*
 * Checks which of two cloud archives a search asks after a recorder has moved from one to the
 * other. Each case fills the store with both targets, starts a search and reads the chosen target
 * and the cloud copies from the action. The same is then expected while the recorder is disabled.
 */
import { beforeEach, expect, test } from 'vitest';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import { nextAction } from '../../../../../test/browser/nextAction';
import ApplicationActions from '../../actions/ApplicationActions';
import ArchiveActions from '../../actions/ArchiveActions';
import SearchActions from '../../actions/SearchActions';
import ServerActions from '../../actions/ServerActions';
import CameraStore from '../../stores/CameraStore';
import { ArchiveTargetType } from '../../types/ArchiveTarget';
import { getServerKey } from '../../types/StoreUtils';
import { splitItems } from './findRecordings';
import { startSearch } from './startSearch';

beforeEach(() => ApplicationActions.resetAllData());

const [old, recent] = [1, 2];

// An archive that can be searched and is still filled wins. The last case leaves the recent one
// unsearchable, so the old one is asked although nothing fills it any more.
test.each([
  { former: 'can no longer be searched', isFilled: true, canBeSearched: false, asked: recent },
  { former: 'is no longer filled', isFilled: false, canBeSearched: true, asked: recent },
  {
    former: 'is the only one that can be searched',
    isFilled: false,
    canBeSearched: true,
    asked: old,
    isAlone: true,
  },
])('after a move to another cloud, where the former one $former, cloud $asked is searched', async (site) => {
  const { server, camera } = connectRecorder();
  Object.assign(server, { macAddress: '00-16-3E', loginRequired: true });
  const createTarget = (id: number, enabled: boolean, isSearched: boolean) => ({
    id,
    serverKey: getServerKey(server),
    type: ArchiveTargetType.cloud_drive_2,
    enabled,
    config: {
      search: { enabled: isSearched, address: `https://cloud${id}.example`, username: '', password: '' },
    },
  });
  // `isAlone` is undefined in the first two cases, which makes the recent archive searchable
  // there.
  ArchiveActions.fetchArchiveTargetsSuccess(server, [
    createTarget(old, site.isFilled, site.canBeSearched),
    createTarget(recent, true, !site.isAlone),
  ]);

  const search = async (item = camera(1)) => {
    const searched = nextAction(SearchActions.getSearch);
    startSearch({ items: [item], start: new Date(0), end: new Date(1) });
    const { items, archiveTarget } = Object((await searched).payload);
    // The id of the target comes first, then one for each cloud copy in the request. `[2, 2]` thus
    // means that archive 2 is asked, with exactly one copy, its own.
    return [archiveTarget.id, ...splitItems(items).cloud.map(({ targetId }) => targetId)];
  };
  expect(await search()).toEqual([site.asked, site.asked]);

  // While the recorder is away, its cameras are listed as their copies.
  ServerActions.disableServer(server);
  // One after the other, for each search waits for the next action of its kind.
  for (const copy of CameraStore.getCameras()) expect(await search(copy)).toEqual([site.asked, site.asked]);
});
