/*
 * Gives a bar its items: nothing while association overlays are turned off, otherwise the placed
 * items of a supported type, each tagged with its panel group. The same list then decides what is
 * polled.
 */
import { uniqBy } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { useUpdates } from '../../common/integrations/useUpdates';
import { isSame, useStores } from '../../libs/useStores';
import AssociationStore from '../../stores/AssociationStore';
import { getSupportedAssociationTypes } from '../../stores/aggregators/Association';
import SettingsStore from '../../stores/SettingsStore';
import { type BarItem, getItemKey } from './barItems';

/** What a bar may show, and has polled, also what isn't shown now: it may have to be at any time. */
export function useBarItems(association: KZWEB2.Association, panelGroup: string): readonly BarItem[] {
  const items = useStores(() => {
    if (!SettingsStore.getAssociationOverlaysEnabled()) return [];
    // Of several items with the same instance key, uniqBy keeps the first.
    const placed = uniqBy(AssociationStore.getPlacedItems(association), ({ instance }) =>
      getItemKey(instance),
    );
    const usable = getSupportedAssociationTypes();
    return placed.filter(({ type }) => usable.includes(type)).map((item) => ({ ...item, panelGroup }));
  }, isSame);
  // Audio devices stay in the returned list but are left out of the polling.
  useUpdates(items.flatMap(({ instance }) => (instance instanceof KZWEB2.AudioDevice ? [] : [instance])));
  return items;
}
