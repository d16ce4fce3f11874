/*
 * Gathers the monitors that run for as long as this component is mounted. Two one-off effects
 * start the page lists and the preloading of live sound, a third owns four managers, and the rest
 * are components that draw nothing and look after themselves. They don't pass anything to one
 * another here.
 */
import { useEffect } from 'react';
import { preloadLiveSound } from '../libs/audio/AudioPlaybackController';
import { DeviceLoginManager } from '../utils/managers/DeviceLoginManager';
import { DigitalPtzManager } from '../utils/managers/DigitalPtzManager';
import { MissingServerManager } from '../utils/managers/MissingServerManager';
import { VersionManager } from '../utils/managers/VersionManager';
import { showPageLists } from '../utils/showPageLists';
import { EndedSearchMonitor } from './EndedSearchMonitor';
import { EventMonitorProfileMonitor } from './EventMonitorProfileMonitor';
import { HeldTourMonitor } from './HeldTourMonitor';
import { RightsPoll } from './RightsPoll';
import { SecurityIntegrationsPoll } from './SecurityIntegrationsPoll';
import { ServerKeepAlive } from './ServerKeepAlive';
import { ServiceKeepAlive } from './ServiceKeepAlive';
import { StatusPoll } from './StatusPoll';
import { VideoPushMessageMonitor } from './VideoPushMessageMonitor';
import { VideoPushStatusMonitor } from './VideoPushStatusMonitor';

/** Keeps up what is known of all web services and their recorders, and what they hold for the panels. Draws nothing. */
export function SiteMonitors() {
  // The function is the effect itself, so whatever it returns serves as its cleanup.
  useEffect(showPageLists, []);
  useEffect(preloadLiveSound, []);
  // The managers are created in the effect and not while rendering, so that each set has a cleanup
  // of its own. When React mounts twice, as in StrictMode, the first set is ended before the
  // second begins.
  useEffect(() => {
    const managers = [
      new DigitalPtzManager(),
      new DeviceLoginManager(),
      new MissingServerManager(),
      new VersionManager(),
    ];
    return () => managers.forEach((manager) => void manager.cleanup());
  }, []);
  return (
    <>
      <ServerKeepAlive />
      <ServiceKeepAlive />
      <SecurityIntegrationsPoll />
      <StatusPoll />
      <RightsPoll />
      <EventMonitorProfileMonitor />
      <VideoPushMessageMonitor />
      <VideoPushStatusMonitor />
      <HeldTourMonitor />
      <EndedSearchMonitor />
    </>
  );
}
