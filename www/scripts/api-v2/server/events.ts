import type { Event as RecorderEvent } from '../events';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
export function getEvents(
  _server: Server,
  _callback: Callback<[RecorderEvent[]]>,
  _filter?: number | readonly number[],
): void {
  throw new Error('not built yet');
}
