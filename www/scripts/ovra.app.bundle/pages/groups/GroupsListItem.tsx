/*
 * Shows a group as a row with a glyph, its name, a summary of its items and its description, and
 * offers to show all items live as long as there are some. Two functions are attached to the
 * component: one writes the summary, the other decides whether a filter text finds the group and
 * asks the row components of the items for that. Both take an item that is neither a camera nor an
 * audio device for a soft trigger, so a further kind of item would need a change in each.
 */
import { Icons } from '../../common/icons/Icons';
import { describeCounts } from '../../common/list/describeCounts';
import { ListIconPrimary } from '../../common/list/ListIcon';
import { matchesText } from '../../common/list/listState';
import { ParentListItem } from '../../common/list/ParentListItem';
import { RowButton } from '../../common/list/RowButton';
import { RowSummary } from '../../common/list/RowSummary';
import { AudioDevice } from '../../types/AudioDevice';
import type { GroupItemReference } from '../../types/Group';
import { type GroupItem, isGroupCamera } from '../../types/GroupItem';
import { GroupIconTypes } from '../../types/GroupTypes';
import { showGroupOnLive } from '../../utils/showOnLive';
import styles from './GroupsListItem.module.css';
import { GroupsListItemAudioDevice } from './GroupsListItemAudioDevice';
import { GroupsListItemCamera } from './GroupsListItemCamera';
import { GroupsListItemSoftTrigger } from './GroupsListItemSoftTrigger';

export type GroupsListItemProps = {
  name: string;
  /**
   * May be empty, in which case the row has no line for it.
   */
  description: string;
  /** One of `GroupIconTypes`; for any other value there is no glyph. */
  icon: number;
  /** What is known of the group's items, in the order in which the live page is to show them. */
  items: readonly GroupItem[];
  /** All that the group names. */
  references: readonly GroupItemReference[];
  /** The key of the group's record. */
  id: string;
  listId: string;
};

/**
 * A lookup by a number that isn't listed gives undefined, which the row turns into an empty icon
 * name.
 */
const GLYPHS: Readonly<Record<number, string>> = {
  [GroupIconTypes.factory]: Icons.groupFactory,
  [GroupIconTypes.court]: Icons.groupCourt,
  [GroupIconTypes.house]: Icons.groupHouse,
  [GroupIconTypes.skyscraper]: Icons.groupSkyscraper,
  [GroupIconTypes.station]: Icons.groupStation,
  [GroupIconTypes.office]: Icons.groupOffice,
};

/** A group, with a button that puts all of it on the live page. */
export const GroupsListItem = ({
  name,
  description,
  icon,
  items,
  references,
  ...row
}: GroupsListItemProps) => (
  <ParentListItem
    {...row}
    left={<ListIconPrimary icon={GLYPHS[icon] ?? ''} className={styles.icon} />}
    lines={[
      name,
      ...(items.length > 0
        ? [<RowSummary key="summary">{GroupsListItem.summaryText(items)}</RowSummary>]
        : []),
      ...(description ? [description] : []),
    ]}
    right={
      items.length > 0 && (
        <RowButton
          icon={Icons.addList}
          label={KZ._('View in Live')}
          onTap={() => showGroupOnLive(items, references)}
        />
      )
    }
  />
);

// Soft triggers are what remains after the other two kinds: of 9 items with 5 cameras and 2 audio
// devices, 9 - 5 - 2 = 2 are triggers. The row leaves the summary out when there are no items.
GroupsListItem.summaryText = (items: readonly GroupItem[]): string => {
  const cameras = items.filter(isGroupCamera).length;
  const audioDevices = items.filter((item) => item instanceof AudioDevice).length;
  return describeCounts(
    { count: cameras, one: KZ._('{0} camera'), many: KZ._('{0} cameras') },
    { count: audioDevices, one: KZ._('{0} audio device'), many: KZ._('{0} audio devices') },
    {
      count: items.length - cameras - audioDevices,
      one: KZ._('{0} soft trigger'),
      many: KZ._('{0} soft triggers'),
    },
  );
};

// Name and description are matched in separate calls, so a text has to be found within one of them
// and can't be pieced together from both. A single matching item is enough to find the whole
// group, and the search ends at the first one.
GroupsListItem.containsText = (
  { name, description, items }: Pick<GroupsListItemProps, 'name' | 'description' | 'items'>,
  text: string,
): boolean =>
  matchesText([name], text) ||
  matchesText([description], text) ||
  items.some((item) => {
    // Each kind of item is matched by its own row component, so the filter follows the same rules
    // as that row.
    if (isGroupCamera(item)) return GroupsListItemCamera.containsText({ camera: item }, text);
    if (item instanceof AudioDevice)
      return GroupsListItemAudioDevice.containsText({ audioDevice: item }, text);
    return GroupsListItemSoftTrigger.containsText({ softTrigger: item }, text);
  });
