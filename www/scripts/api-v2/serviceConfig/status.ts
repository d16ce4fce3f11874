import type { ServiceConfig } from '../admin/ServiceConfig';
import {
  ServerConfigStatus,
  ServiceConfigStatus,
  ServiceConnectivity,
  ServiceIPAddress,
  ServiceNetworkConfig,
  ServicePushNotificationStatus,
  ServiceRelayInfo,
  ServiceSSLStatus,
  ServiceUpdatesStatus,
} from '../admin/ServiceDiagnosis';
import { urls } from '../head/urls';
import { type Callback, listOf } from '../request/call';
import { IETF2Date } from '../util/dates';
import { configCall } from './configCall';

type ConnectivityReply = {
  internalIp?: { address: string; mac?: string }[];
  externalIp?: string;
  relay?: { error?: number; address?: string } | null;
  connectivity: { outbound?: boolean; http?: boolean; https?: boolean; ws?: boolean; wss?: boolean };
  lastUpdated?: string;
};

export function checkConnectivity(
  config: ServiceConfig,
  callback: Callback<[connectivity: ServiceConnectivity, lastUpdated: Date | null]>,
  force: boolean,
): void {
  // Scripts of host pages pass all sorts of things, and the test takes its time.
  const request = { path: urls.serviceConnectivityStatus, data: force === true ? { force } : {} };
  const read = (reply: ConnectivityReply): [ServiceConnectivity, Date | null] => [
    readConnectivity(reply),
    IETF2Date(reply.lastUpdated),
  ];
  // Without this block, every port would pass for one that can't be reached.
  configCall(config, request, callback, read, { required: ['connectivity'] });
}

function readConnectivity({ internalIp, externalIp = '', relay, connectivity }: ConnectivityReply) {
  const { outbound, http, https, ws, wss } = connectivity;
  const internal = listOf(internalIp).map(({ address, mac }) => new ServiceIPAddress(address, mac));
  const network = new ServiceNetworkConfig(internal, new ServiceIPAddress(externalIp));
  const relayInfo = relay && new ServiceRelayInfo(relay.error, relay.address);
  return new ServiceConnectivity(network, outbound, http, https, ws, wss, relayInfo);
}

type ConfigStatusReply = {
  ssl: { http?: boolean; ws?: boolean };
  pushNotifications: { certificates?: boolean };
  updates?: boolean;
};

export function getConfigStatus(
  config: ServiceConfig,
  callback: Callback<[status: ServiceConfigStatus]>,
): void {
  const read = ({ ssl, pushNotifications, updates }: ConfigStatusReply): [ServiceConfigStatus] => [
    new ServiceConfigStatus(
      new ServiceSSLStatus(ssl.http, ssl.ws),
      new ServicePushNotificationStatus(pushNotifications.certificates),
      new ServiceUpdatesStatus(updates),
    ),
  ];
  const required = ['ssl', 'pushNotifications'] as const;
  configCall(config, { path: urls.serviceConfigStatus }, callback, read, { required });
}

type AccountsStatus = { id: number; passthrough?: boolean; poweruser?: boolean };

type ServerStatusReply = {
  servers?: (AccountsStatus & { reachable?: boolean })[];
  remoteServers?: (AccountsStatus & { connected?: boolean })[];
};

export function getServerStatus(
  config: ServiceConfig,
  callback: Callback<[statuses: ServerConfigStatus[]]>,
): void {
  const read = ({ servers, remoteServers }: ServerStatusReply): [ServerConfigStatus[]] => [
    [
      ...listOf(servers).map(
        ({ id, reachable, passthrough, poweruser }) =>
          new ServerConfigStatus(id, reachable, passthrough, poweruser),
      ),
      ...listOf(remoteServers).map(
        ({ id, connected, passthrough, poweruser }) =>
          new ServerConfigStatus(id, connected, passthrough, poweruser, true),
      ),
    ],
  ];
  configCall(config, { path: urls.serviceServerStatus }, callback, read);
}
