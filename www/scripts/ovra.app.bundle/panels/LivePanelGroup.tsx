/*
 * Draws a group of live video by joining the cameras that the store holds for its id with the
 * layout worked out for that group, and hands the caller's tap handlers and expanded panel on
 * unchanged.
 */
import { useStores } from '../libs/useStores';
import { getOverlays } from '../overlays/getOverlays';
import PanelStore from '../stores/PanelStore';
import { PanelGroup, type PanelGroupProps } from './PanelGroup';
import { useGroupLayout } from './useGroupLayout';

type LivePanelGroupProps = Pick<PanelGroupProps, 'id' | 'expandedPanel' | 'onPanelTap' | 'onTapHold'>;

/** A panel group that shows live video: whatever the panel store holds for it. */
export function LivePanelGroup(props: LivePanelGroupProps) {
  const { id, expandedPanel } = props;
  const panels = useStores(() => PanelStore.getCamerasObject(id));
  const layout = useGroupLayout(id);
  return (
    <PanelGroup
      {...props}
      layout={layout}
      panels={panels}
      enableDragDrop
      overlays={getOverlays(expandedPanel !== undefined)}
    />
  );
}
