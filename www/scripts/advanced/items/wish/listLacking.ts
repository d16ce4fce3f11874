/*
 * Gathers links for the awaited items first, one for each item that is missing or whose system has
 * no record, and then perhaps one for the awaited view. Repeats stay: two missing maps give the
 * maps link twice.
 */
import { Camera } from '../../../api-v2/video/Camera';
import { getSystem } from '../../state/queries';
import { state } from '../../state/state';
import { serviceLinks } from '../../systems/serviceLinks';
import { hasListed } from '../../systems/sharedLists';
import { listsOf } from '../../systems/systemLists';
import { findWanted } from './findWanted';

/** The links that may bring what the user waits for and nobody lists. */
export function listLacking() {
  const { items, view } = state.awaited;
  const ofItems = [...items.values()].flatMap((item) => {
    const system = getSystem(item.serverId);
    if (!system) return [serviceLinks.systems];
    if (findWanted(item, system) !== 'missing') return [];
    return [item.type === Camera ? listsOf(system).cameras : serviceLinks.maps];
  });
  const systems = view?.items.flatMap(({ serverId }) => getSystem(serverId) ?? []) ?? [];
  // `every` is true of an empty list, so the length keeps a view without known systems from
  // counting as gone.
  const isGone = systems.length > 0 && systems.every((system) => hasListed('views', system));
  return isGone ? [...ofItems, serviceLinks.views] : ofItems;
}
