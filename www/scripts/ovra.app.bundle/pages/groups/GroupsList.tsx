/*
 * Joins the groups with the cameras, audio devices and soft triggers that the stores know, and
 * shows the result as a tree that can be filtered. Mounting asks for all four lists. Their answers
 * arrive through the stores, in whatever order, and each change makes the join anew, so a group
 * can be on the screen before its items are known.
 */
import { useEffect, useMemo } from 'react';
import GroupsActions from '../../actions/GroupsActions';
import ServerActions from '../../actions/ServerActions';
import SoftTriggerActions from '../../actions/SoftTriggerActions';
import { useListState } from '../../common/list/listState';
import { NoItems } from '../../common/list/NoItems';
import { TreeList } from '../../common/list/TreeList';
import { isSame, useStores } from '../../libs/useStores';
import AudioDeviceStore from '../../stores/AudioDeviceStore';
import CameraStore from '../../stores/CameraStore';
import GroupsStore from '../../stores/GroupsStore';
import SoftTriggerStore from '../../stores/SoftTriggerStore';
import { showLists } from '../../utils/showLists';
import { getGroupsItems } from './groupItems';
import { containsText, type ListedGroup, toRow } from './groupRows';

/** The groups of all recorders, with what each holds below it. */
export function GroupsList({ id }: { id: string }) {
  const { sort } = useListState(id);
  const groups = useStores(() => GroupsStore.getAllGroups(sort));
  const cameras = useStores(() => CameraStore.getCameras(undefined, { archive: true }));
  const audioDevices = useStores(() => AudioDeviceStore.getAllAudioDevices());
  const triggers = useStores(() => SoftTriggerStore.getAllTriggers(), isSame);
  useEffect(() => {
    // A group can only show what its recorder lists.
    const { fetchCameras, fetchAudioDevices } = ServerActions;
    // What `showLists` returns becomes the clean-up of the effect, which React runs when the list
    // leaves the screen. The empty dependencies keep this to once per mount.
    return showLists([
      GroupsActions.fetchGroups,
      fetchCameras,
      fetchAudioDevices,
      SoftTriggerActions.fetchSoftTriggers,
    ]);
  }, []);
  // The sort order goes into the join as well as into `getAllGroups`, so it has to be among the
  // dependencies. Items are found by the path of their group; a group without an entry keeps its
  // row, with an empty array.
  const listed = useMemo(() => {
    const items = getGroupsItems(groups, { cameras, audioDevices, triggers }, sort);
    return groups.map((group): ListedGroup => ({ group, items: items.get(group.path) ?? [] }));
  }, [groups, cameras, audioDevices, triggers, sort]);

  return (
    <TreeList
      id={id}
      items={listed}
      containsText={containsText}
      toRow={toRow}
      texts={{
        filteredContent: KZ._('Displaying {0} of {1} groups.'),
        totalContent: KZ._('Displaying {0} groups.'),
        totalContentSingle: KZ._('Displaying {0} group.'),
      }}
      noItems={
        <NoItems
          call={GroupsActions.fetchGroups}
          total={listed.length}
          header={KZ.N_('No available groups')}
          body={KZ.N_('There are no groups available for the current selection.')}
        />
      }
    />
  );
}
