import { urls } from '../head/urls';
import { ask, type Callback } from '../request/call';
import { getErrorText } from '../request/errorText';
import { listOf, needed, numberOf, type Read, recordOf, type Sent, textOf } from '../request/reading';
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

const addressRecord = recordOf({ protocol: textOf, host: needed(textOf), port: numberOf });

const addressesRecord = recordOf({
  internal: listOf(addressRecord),
  detected: listOf(addressRecord),
  external: addressRecord,
  /** `throttled` names recorders by their hardware address. */
  relay: recordOf({ address: addressRecord, throttled: listOf(textOf) }),
});

export function getAddresses(
  service: Service,
  callback: Callback<[addresses: ServiceAddresses, throttled: readonly string[]]>,
): void {
  const read = ({ addresses }: Sent): [ServiceAddresses, readonly string[]] => {
    const { internal, detected, external, relay } = addressesRecord(addresses) ?? {};
    return [
      new ServiceAddresses(
        internal?.map(readAddress),
        detected?.map(readAddress),
        external && readAddress(external),
        relay?.address && readAddress(relay.address),
      ),
      relay?.throttled ?? [],
    ];
  };
  const options = { content: 'addresses', explain: getErrorText };
  ask(service, { path: urls.addresses }, callback, read, options);
}

const readAddress = ({ protocol, host, port }: Read<typeof addressRecord>) =>
  new NetworkAddress(protocol, host, port);
