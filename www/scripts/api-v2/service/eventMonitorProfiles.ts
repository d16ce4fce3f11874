import type { EventMonitorProfile } from '../events';
import type { Callback } from '../request/call';
import type { Servers, Service } from '../Service';
export function getEventMonitorProfiles(
  _service: Service,
  _callback: Callback<[EventMonitorProfile[]]>,
  _servers: Servers,
): void {
  throw new Error('not built yet');
}
export function createEventMonitorProfile(
  _service: Service,
  _callback: Callback<[EventMonitorProfile]>,
  _profile: EventMonitorProfile,
): void {
  throw new Error('not built yet');
}
