import { late } from '../common/late';
import { useStores } from '../libs/useStores';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import EventMonitoringStore from '../stores/EventMonitoringStore';

const EventMonitorBarContent = late(
  async () => (await import('./EventMonitorBarContent')).EventMonitorBarContent,
);

/** Steers event monitoring, while a profile decides what the live page shows. Other groups have none. */
export function EventMonitorBar({ id }: { id: string }) {
  const isActive = useStores(
    () => id === PanelGroupTypes.live && EventMonitoringStore.getActiveProfileName() !== undefined,
  );
  return isActive && <EventMonitorBarContent />;
}
