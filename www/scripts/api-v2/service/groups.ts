import type { Callback } from '../request/call';
import type { Servers, Service } from '../Service';
import type { Group } from '../video';

export function getGroups(_service: Service, _callback: Callback<[Group[]]>, _servers: Servers): void {
  throw new Error('not built yet');
}
