import type { Callback } from '../request/call';
import type { Servers, Service } from '../Service';
import type { Map as RecorderMap } from '../video';

export function getMaps(
  _service: Service,
  _callback: Callback<[RecorderMap[]]>,
  _servers: Servers,
  _legacy: boolean,
): void {
  throw new Error('not built yet');
}
