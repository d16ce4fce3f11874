import type { Callback } from '../request/call';
import type { Server } from '../Server';
import type { Service } from '../Service';

export class ConfigUpdateStatus {
  constructor(
    readonly sessionId = '',
    readonly lastUpdated: Date | null = new Date(),
  ) {}
}

export function getConfigUpdateStatus(
  _service: Service,
  _callback: Callback<[ConfigUpdateStatus[]]>,
  _servers: readonly Server[],
): void {
  throw new Error('not built yet');
}
