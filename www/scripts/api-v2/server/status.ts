import type { Callback } from '../request/call';
import type { Server } from '../Server';
import type { Status } from './statusRecords';
export function getStatus(_server: Server, _callback: Callback<[Status]>, _items: readonly object[]): void {
  throw new Error('not built yet');
}
