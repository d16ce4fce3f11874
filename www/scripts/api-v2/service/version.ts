import type { Callback } from '../request/call';
import type { Service } from '../Service';
import type { ServiceVersion } from './ServiceVersion';

export class VersionQuery {
  constructor(readonly service: Service) {}
  ask(_callback: Callback<[string, ServiceVersion, ServiceVersion]>): void {
    throw new Error('not built yet');
  }
  supportsCors(): boolean {
    return false;
  }
}
