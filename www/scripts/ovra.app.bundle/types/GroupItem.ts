import * as KZWEB2 from '../../api-v2';
import type { Camera } from './Camera';
import { isCamera, type SearchItem } from './SearchItem';

/** What a group can hold, as far as lists show it. */
export type GroupItem = SearchItem | KZWEB2.Trigger;

export const isGroupCamera = (item: GroupItem): item is Camera =>
  !(item instanceof KZWEB2.Trigger) && isCamera(item);
