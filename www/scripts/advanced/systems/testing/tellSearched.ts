import type { Camera } from '../../../api-v2/video/Camera';
import { publish } from '../../core/bus';
import { state } from '../../state/state';

/** Makes cameras those of the present search, and tells of it as a search does. */
export function tellSearched(cameras: readonly Camera[], areSelected = cameras.map(() => true)): void {
  const { searched } = state;
  searched.kind = state.modes.search;
  searched.cameras[searched.kind] = { items: cameras, areSelected };
  publish('searchInputsSet', [...cameras], []);
  publish('searchInputsSelectionsUpdated', [...areSelected], [...cameras], [], []);
}
