import { Camera } from '../../../api-v2/video/Camera';
import type { RecorderMap } from '../../../api-v2/video/RecorderMap';
import type { ViewSlotItem } from '../../../api-v2/video/viewItems';
import { ownId } from '../../core/ownId';
import type { SystemRecord } from '../../core/records';
import { may } from '../../state/rights';
import { state } from '../../state/state';
import { progressOf } from '../../systems/progress';
import { hasListed } from '../../systems/sharedLists';
import { listsOf } from '../../systems/systemLists';

/** Finds what a view has in a panel. Gives nothing while that is on its way. */
export function findWanted(
  { id, type }: ViewSlotItem,
  system: SystemRecord,
): Camera | RecorderMap | 'missing' | undefined {
  const isCamera = type === Camera;
  const found = isCamera ? system.cameras.find((camera) => `${camera.id}` === `${id}`) : findMap(id, system);
  const isShown = !(found instanceof Camera) || may('watch', found);
  if ((found && isShown) || progressOf(system) !== 'loaded') return found;
  const isKnown = isCamera ? !listsOf(system).cameras.isDoubted() : hasListed('maps', system);
  return isKnown ? 'missing' : undefined;
}

/** The maps may have been listed after another log-in than the views. Addresses have the ids without a session, or with an old one. */
function findMap(id: ViewSlotItem['id'], { server }: SystemRecord): RecorderMap | undefined {
  const ids = [`${id}`, ownId(id)];
  const isOf = (map: RecorderMap) => map.server === server || map.servers.includes(server);
  return state.maps.find((map) => isOf(map) && ids.includes(ownId(map.id)));
}
