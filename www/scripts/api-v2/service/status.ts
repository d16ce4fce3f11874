import type { Callback } from '../request/call';
import type { Server } from '../Server';
import type { Service } from '../Service';
import type { ServerStatus } from '../server/statusRecords';
export function getServersStatus(
  _service: Service,
  _callback: Callback<[ServerStatus[]]>,
  _servers: readonly Server[],
): void {
  throw new Error('not built yet');
}
