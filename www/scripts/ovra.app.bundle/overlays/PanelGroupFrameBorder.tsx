/*
 * Frames its children in the event monitor's colour while the store has a shown event for
 * `picture`; otherwise `color` is undefined and `FrameBorder` draws the children alone.
 */
import { useStores } from '../libs/useStores';
import EventMonitoringStore from '../stores/EventMonitoringStore';
import { FrameBorder } from './FrameBorder';
import { FrameBorderColors } from './FrameBorderColors';
import type { OverlayProps } from './OverlayProps';

/** A frame around the live page, while it shows an event. */
export function PanelGroupFrameBorder({ children }: Partial<OverlayProps>) {
  const isMonitored = useStores(() => EventMonitoringStore.getShownEvent('picture') !== undefined);
  return (
    <FrameBorder color={isMonitored ? FrameBorderColors.eventMonitor : undefined}>{children}</FrameBorder>
  );
}
