import { urls } from '../head/urls';
import { type Callback, call, listOf, textOf } from '../request/call';
import { getErrorText } from '../request/errorText';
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

type AddressReply = { protocol?: string; host?: string; port?: number };

type AddressesReply = {
  addresses?: {
    internal?: AddressReply[];
    detected?: AddressReply[];
    external?: AddressReply;
    /** `throttled` names recorders by their hardware address. */
    relay?: { address?: AddressReply; throttled?: string[] };
  };
};

export function getAddresses(
  service: Service,
  callback: Callback<[addresses: ServiceAddresses, throttled: readonly string[]]>,
): void {
  const read = ({ addresses }: AddressesReply): [ServiceAddresses, readonly string[]] => {
    const { internal, detected, external, relay } = addresses ?? {};
    return [
      new ServiceAddresses(
        listOf(internal).map(readAddress),
        listOf(detected).map(readAddress),
        external ? readAddress(external) : null,
        relay?.address ? readAddress(relay.address) : null,
      ),
      listOf(relay?.throttled),
    ];
  };
  const options = { content: 'addresses', explain: getErrorText } as const;
  call(service, { path: urls.addresses }, callback, read, options);
}

const readAddress = ({ protocol, host, port }: AddressReply) =>
  new NetworkAddress(textOf(protocol), textOf(host), Number(port ?? 0));
