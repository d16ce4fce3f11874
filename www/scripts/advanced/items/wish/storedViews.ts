import { Camera } from '../../../api-v2/video/Camera';
import { RecorderMap } from '../../../api-v2/video/RecorderMap';
import type { View } from '../../../api-v2/video/View';
import type { ViewSlotItem } from '../../../api-v2/video/viewItems';
import { isSameArrangement } from '../../core/isSameArrangement';
import { ownId } from '../../core/ownId';
import type { SystemRecord } from '../../core/records';
import { viewKeyOf } from '../../core/viewKeyOf';
import { getSystem } from '../../state/queries';
import { state } from '../../state/state';
import { hasListed } from '../../systems/sharedLists';

/** What the panels are to show that there are. */
export const listPanels = ({ items }: View): ViewSlotItem[] =>
  items.filter(
    ({ type, slotIndex, serverId }) =>
      (type === Camera || type === RecorderMap) &&
      slotIndex < state.currentPanelItems.layout.length &&
      serverId !== '',
  );

/**
 * The record that is listed of a view by now. Somebody may have renamed it, or else put another system's camera into its first panel.
 * One without an id, such as that of an address, may have its name in common with those of other systems.
 */
export function findListed(view: View): View | undefined {
  const hasKey = (listed: View) => viewKeyOf(listed) === viewKeyOf(view);
  const alike = state.views.filter((listed) => isSameArrangement(listed, view));
  // Views that are named alike may have changed places in the list, and with them their keys.
  const same = alike.filter((listed) => isSameContent(listed, view));
  return same.find(hasKey) ?? same[0] ?? state.views.find(hasKey) ?? (view.id ? alike[0] : undefined);
}

/**
 * The one that an address means. It names the view and its systems, and in newer ones also the folder, which others may have in
 * common with it. So nothing is certain before all of these systems have told theirs.
 */
export function findNamed(view: View): View | 'several' | undefined {
  const systems = view.items.map(({ serverId }) => serverId);
  if (systems.some((id) => !isAnswered(getSystem(id)))) return undefined;
  const named = state.views.filter(
    ({ name, folder, items }) =>
      name === view.name &&
      (!view.folder || `${folder?.id}` === `${view.folder.id}`) &&
      (systems.length === 0 || items.some(({ serverId }) => systems.includes(serverId))),
  );
  if (named.length <= 1) return named[0];
  const [same, ...others] = named.filter((listed) => namePanels(listed) === namePanels(view));
  return same && others.length === 0 ? same : 'several';
}

/** One that is gone has nothing to tell. */
const isAnswered = (system?: SystemRecord): boolean => !system || hasListed('views', system);

const namePanels = (view: View): string =>
  listPanels(view)
    .map(({ id, serverId, slotIndex }) => [slotIndex, serverId, ownId(id)].join())
    .sort()
    .join();

/** The ids of maps are others after each log-in. */
const contentOf = ({ name, audioInput, items }: View): string =>
  JSON.stringify([
    name,
    audioInput?.server,
    items.map(({ id, serverId, slotIndex, digitalPtzType }) => [
      ownId(id),
      serverId,
      slotIndex,
      digitalPtzType,
    ]),
  ]);

export const isSameContent = (one: View, other: View): boolean => contentOf(one) === contentOf(other);

/** The panels for which a newer record of a view has nothing, though their systems were asked. */
export function listRemoved(before: View, listed: View): number[] {
  const kept = listPanels(listed).map(({ slotIndex }) => slotIndex);
  return listPanels(before).flatMap(({ slotIndex, serverId }) => {
    const system = getSystem(serverId);
    return kept.includes(slotIndex) || !system || !hasListed('views', system) ? [] : slotIndex;
  });
}
