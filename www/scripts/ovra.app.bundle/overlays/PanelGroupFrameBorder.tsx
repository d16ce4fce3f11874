import * as KZWEB2 from '../../api-v2';
import { useStores } from '../libs/useStores';
import EventMonitoringStore from '../stores/EventMonitoringStore';
import { FrameBorder } from './FrameBorder';
import { FrameBorderColors } from './FrameBorderColors';
import type { OverlayProps } from './OverlayProps';

const { View, Tour, Video, DigitalPreset } = KZWEB2.EventMonitorLinkTargetTypes;
const WITH_VIDEO: readonly number[] = [View, Tour, Video, DigitalPreset];

/** A frame around the live page, while it shows an event. */
export function PanelGroupFrameBorder({ children }: Partial<OverlayProps>) {
  const isMonitored = useStores(() => {
    const type = EventMonitoringStore.getShownEvent()?.eventLink?.target?.type;
    return type !== undefined && WITH_VIDEO.includes(type);
  });
  return (
    <FrameBorder color={isMonitored ? FrameBorderColors.eventMonitor : undefined}>{children}</FrameBorder>
  );
}
