import { DiscoveryServer } from '../admin/ServerConnection';
import type { ServiceConfig } from '../admin/ServiceConfig';
import { urls } from '../head/urls';
import { type Callback, listOf } from '../request/call';
import { getErrorText } from '../request/errorText';
import { configCall } from './configCall';

type DiscoveryReply = {
  servers?: {
    address: string;
    port: number;
    name?: string;
    macAddress?: string;
    model?: string;
    serial?: string;
  }[];
};

export function getDiscoveredServers(
  config: ServiceConfig,
  callback: Callback<[servers: DiscoveryServer[]]>,
): void {
  const read = ({ servers }: DiscoveryReply): [DiscoveryServer[]] => [
    listOf(servers).map(
      ({ address, port, name, macAddress, model, serial }) =>
        new DiscoveryServer(address, port, name, macAddress, model, serial),
    ),
  ];
  configCall(config, { path: urls.serviceDiscovery }, callback, read, { explain: getErrorText });
}
