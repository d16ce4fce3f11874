import type { ServiceHealth } from '../admin';
import type { Callback } from '../request/call';
import type { Service } from '../Service';
export function getHealth(_service: Service, _callback: Callback<[ServiceHealth]>): void {
  throw new Error('not built yet');
}
