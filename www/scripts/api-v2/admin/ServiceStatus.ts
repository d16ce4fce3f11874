import type { Callback } from '../request/call';
import { configure } from './administer';
import type { ServiceConfig } from './ServiceConfig';
import type { ServerConfigStatus, ServiceConfigStatus, ServiceConnectivity } from './ServiceDiagnosis';

/** What a web service finds out about itself for its administrators. */
export class ServiceStatus {
  constructor(readonly config: ServiceConfig) {}

  /**
   * Whether the web service reaches the internet and is reached from there, and when it last tried.
   * @param force whether it tries anew before it answers
   */
  checkConnectivity(
    callback: Callback<[connectivity: ServiceConnectivity, lastUpdated: Date | null]>,
    force = false,
  ): void {
    configure(this.config, callback, (calls) => calls.checkConnectivity(this.config, callback, force));
  }

  /** Whether its own configuration is in order. */
  getConfigStatus(callback: Callback<[status: ServiceConfigStatus]>): void {
    configure(this.config, callback, (calls) => calls.getConfigStatus(this.config, callback));
  }

  /** Whether it reaches its recorders, and its accounts there are valid. */
  getServerStatus(callback: Callback<[statuses: ServerConfigStatus[]]>): void {
    configure(this.config, callback, (calls) => calls.getServerStatus(this.config, callback));
  }
}
