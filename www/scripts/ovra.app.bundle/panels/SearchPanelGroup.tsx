/*
 * Draws the panels of one search group through PanelGroup, handing on the props it gets. Layout
 * and cameras are looked up by the group's id, and each time update goes to followPlayers.
 */
import type { Metadata } from '../libs/search/Metadata';
import { useStores } from '../libs/useStores';
import { getSearchOverlays, searchGroupOverlays } from '../overlays/getSearchOverlays';
import PanelStore from '../stores/PanelStore';
import { followPlayers } from '../utils/search/goToTime';
import { PanelGroup, type PanelGroupProps } from './PanelGroup';
import { useGroupLayout } from './useGroupLayout';

type SearchPanelGroupProps = Pick<
  PanelGroupProps,
  'id' | 'expandedPanel' | 'range' | 'onPanelTap' | 'onTapHold'
> & { metadata?: Metadata };

/** The cameras of a search, played from their recordings. */
export function SearchPanelGroup(props: SearchPanelGroupProps) {
  const panels = useStores(() => PanelStore.getCamerasObject(props.id));
  const layout = useGroupLayout(props.id);
  // The comparison with undefined lets an expandedPanel of 0 still count as expanded.
  return (
    <PanelGroup
      {...props}
      layout={layout}
      panels={panels}
      overlays={getSearchOverlays(props.expandedPanel !== undefined)}
      groupOverlays={searchGroupOverlays}
      onTimeUpdate={followPlayers}
    />
  );
}
