import type { Callback } from '../request/call';
import type { Servers, Service } from '../Service';
import type { View, ViewFolder } from '../video';

export function getViews(
  _service: Service,
  _callback: Callback<[View[], ViewFolder[]]>,
  _servers: Servers,
): void {
  throw new Error('not built yet');
}
