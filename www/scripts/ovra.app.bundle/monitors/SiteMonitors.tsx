import { useEffect } from 'react';
import { DigitalPtzManager } from '../utils/managers/DigitalPtzManager';
import { showPageLists } from '../utils/showPageLists';
import { SecurityIntegrationsPoll } from './SecurityIntegrationsPoll';
import { ServerKeepAlive } from './ServerKeepAlive';
import { ServiceKeepAlive } from './ServiceKeepAlive';
import { StatusPoll } from './StatusPoll';

/** Keeps up what is known of all web services and their recorders, and what they hold for the panels. Draws nothing. */
export function SiteMonitors() {
  useEffect(showPageLists, []);
  useEffect(() => {
    const manager = new DigitalPtzManager();
    return () => manager.cleanup();
  }, []);
  return (
    <>
      <ServerKeepAlive />
      <ServiceKeepAlive />
      <SecurityIntegrationsPoll />
      <StatusPoll />
    </>
  );
}
