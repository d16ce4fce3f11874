import type { Callback } from '../request/call';
import type { Servers, Service } from '../Service';
import type { Tour, TourFolder } from '../video';

export function getTours(
  _service: Service,
  _callback: Callback<[Tour[], TourFolder[]]>,
  _servers: Servers,
): void {
  throw new Error('not built yet');
}
