import type { Callback } from '../request/call';
import type { Service } from '../Service';

/** One endpoint of a web service. */
export class NetworkAddress {
  readonly protocol: string;
  readonly hostname: string;
  readonly port: number;

  /** Web services send the empty text and port 0 for what they leave to the defaults. */
  constructor(protocol?: string | null, hostname?: string | null, port?: number | null) {
    this.protocol = protocol || 'http';
    this.hostname = hostname || '';
    this.port = port || (this.protocol === 'https' ? 443 : 80);
  }
}

/** Where a web service can be reached. */
export class ServiceAddresses {
  /**
   * @param internal as configured for the service's own network
   * @param detected from outside, as the service found out by itself
   * @param external from outside, as configured
   * @param relay through the network relay
   */
  constructor(
    readonly internal: readonly NetworkAddress[] = [],
    readonly detected: readonly NetworkAddress[] = [],
    readonly external: NetworkAddress | null = null,
    readonly relay: NetworkAddress | null = null,
  ) {}
}

export function getAddresses(
  _service: Service,
  _callback: Callback<[ServiceAddresses, readonly string[]]>,
): void {
  throw new Error('not built yet');
}
