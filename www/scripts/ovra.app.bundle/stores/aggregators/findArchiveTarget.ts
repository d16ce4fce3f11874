import { type ArchiveTarget, isSearchable } from '../../types/ArchiveTarget';
import { isCamera, type SearchItem } from '../../types/SearchItem';
import ArchiveStore from '../ArchiveStore';
import CameraStore from '../CameraStore';

/**
 * The cloud that can be searched for copies of some items, if there is one. After a move to another cloud, a recorder may still list
 * the one before: that counts only where nothing else can be searched.
 */
export function findArchiveTarget(items: readonly SearchItem[]): ArchiveTarget | undefined {
  const copies = items.filter(isCamera).flatMap(CameraStore.getCopies);
  const targets = copies.flatMap((copy) => ArchiveStore.getTargetForArchiveCamera(copy) ?? []);
  const searchable = targets.filter(isSearchable);
  return searchable.find(({ enabled }) => enabled) ?? searchable[0];
}
