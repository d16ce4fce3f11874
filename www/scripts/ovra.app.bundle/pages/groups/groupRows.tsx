import type { ListEntry } from '../../common/list/ListEntry';
import { AudioDevice } from '../../types/AudioDevice';
import type { Group } from '../../types/Group';
import { type GroupItem, isGroupCamera } from '../../types/GroupItem';
import { getTriggerKey } from '../../types/StoreUtils';
import { GroupsListItem, type GroupsListItemProps } from './GroupsListItem';
import { GroupsListItemAudioDevice } from './GroupsListItemAudioDevice';
import { GroupsListItemCamera } from './GroupsListItemCamera';
import { GroupsListItemSoftTrigger } from './GroupsListItemSoftTrigger';

/** A group with what is known of its items. */
export type ListedGroup = {
  group: Group;
  items: readonly GroupItem[];
  /** None: the filter finds a group whole, or not at all. */
  children?: undefined;
};

type GroupRow = ListEntry<
  Pick<GroupsListItemProps, 'name' | 'description' | 'icon' | 'items' | 'references'>
>;
type ItemRow = ListEntry<{ item: GroupItem }>;

/** The row of a group. Its key means the same in every run, as no group's id does. */
export const toRow = ({
  group: { path, name, description, icon, items: references },
  items,
}: ListedGroup): GroupRow => ({
  key: `group-${path}`,
  content: drawGroup,
  name,
  description,
  icon,
  items,
  references,
  children: items.map((item): ItemRow => ({ key: `${path}-${getItemId(item)}`, content: drawItem, item })),
});

/** Whether the row of the group shows a text, or one of those below it. */
export const containsText = ({ group: { name, description }, items }: ListedGroup, text: string): boolean =>
  GroupsListItem.containsText({ name, description, items }, text);

const drawGroup: GroupRow['content'] = ({ key, name, description, icon, items, references }, listId) => (
  <GroupsListItem id={key} listId={listId} {...{ name, description, icon, items, references }} />
);

const drawItem: ItemRow['content'] = ({ item }) => {
  if (isGroupCamera(item)) return <GroupsListItemCamera camera={item} />;
  if (item instanceof AudioDevice) return <GroupsListItemAudioDevice audioDevice={item} />;
  return <GroupsListItemSoftTrigger softTrigger={item} />;
};

/** Items of different kinds may have the same key. */
function getItemId(item: GroupItem): string {
  if (isGroupCamera(item)) return `camera-${item.key}`;
  return item instanceof AudioDevice ? `audio-${item.key}` : `trigger-${getTriggerKey(item)}`;
}
