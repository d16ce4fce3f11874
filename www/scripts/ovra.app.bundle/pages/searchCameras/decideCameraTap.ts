import type { Camera } from '../../types/Camera';
import { isCamera, type SearchItem } from '../../types/SearchItem';

/** What a tap on a camera does to what is chosen. A search can't span several recorders. */
export function decideCameraTap(
  chosen: readonly SearchItem[],
  camera: Camera,
  isSelected: boolean,
  maxCount: number,
): 'remove' | 'offerOtherRecorder' | 'refuse' | 'add' {
  if (isSelected) return 'remove';
  const [first] = chosen;
  if (first && first.serverKey !== camera.serverKey) return 'offerOtherRecorder';
  return chosen.filter(isCamera).length < maxCount ? 'add' : 'refuse';
}
