import type { Camera } from '../../types/Camera';
import type { KeptItem } from '../../types/SearchItem';
import { serverKeyFromItemKey } from '../../types/StoreUtils';

/** What a tap on a camera does to what is chosen. A search can't span several recorders. */
export function decideCameraTap(
  chosen: readonly KeptItem[],
  camera: Camera,
  isSelected: boolean,
  maxCount: number,
): 'remove' | 'offerOtherRecorder' | 'refuse' | 'add' {
  if (isSelected) return 'remove';
  const [first] = chosen;
  if (first && serverKeyFromItemKey(first.key) !== camera.serverKey) return 'offerOtherRecorder';
  return chosen.filter(({ itemType }) => itemType === 'camera').length < maxCount ? 'add' : 'refuse';
}
