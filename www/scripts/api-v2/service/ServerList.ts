import type { Callback } from '../request/call';
import type { Server } from '../Server';
import type { Service } from '../Service';

export class ServerList {
  constructor(readonly service: Service) {}
  ask(_callback: Callback<[Server[]]>): void {
    throw new Error('not built yet');
  }
}
