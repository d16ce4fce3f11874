import { RecorderMap } from '../../../api-v2/video/RecorderMap';
import type { PanelItem } from '../../core/records';
import { contentsOf } from '../../items/fill';
import type { Filling, Held } from './Filling';

/**
 * Shows a map in the first panel, and in the others what is on it. The same layout once more brings the next map.
 * @param before, held as for `fillWithCameras`
 */
export function fillWithMap(before: Held, held: Held, maps: readonly RecorderMap[]): Filling {
  const [first = -1] = before;
  const isSmaller = held.length < before.length;
  if (maps.length === 0 || (isSmaller && first instanceof RecorderMap)) return [];
  const chosen = held.length > before.length && first !== -1 ? first : chooseMap(first, maps);
  const contents = chosen instanceof RecorderMap ? contentsOf(chosen).slice(0, held.length - 1) : [];
  return [chosen === held[0] ? undefined : chosen, ...contents];
}

/** The one after the map that is shown, else the first. */
function chooseMap(shown: PanelItem | -1, maps: readonly RecorderMap[]): RecorderMap | undefined {
  const position = shown instanceof RecorderMap ? maps.indexOf(shown) : -1;
  return maps[position + 1] ?? maps[0];
}
