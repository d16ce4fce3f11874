import type { Change, ServiceConfig } from '../admin/ServiceConfig';
import {
  ServiceAdminConfiguration,
  ServiceBasicConfiguration,
  ServiceExternalAuthConfiguration,
  ServicePortsConfiguration,
  ServiceUpdateConfiguration,
} from '../admin/ServiceSettings';
import { serviceExternalAuthTypes } from '../head/serviceConfigTypes';
import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import type { Callback } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import { configCall, configChange, readConflicts } from './configCall';

type BasicReply = {
  name?: string;
  url?: string;
  ports?: { http?: number; https?: number; ws?: number; wss?: number; httpPolicy?: string };
  csrf?: boolean;
  loginExpiration?: number;
  inactivityTimeout?: number;
  autocomplete?: boolean;
  relay?: boolean;
};

export function getBasicSettings(
  config: ServiceConfig,
  callback: Callback<[settings: ServiceBasicConfiguration]>,
): void {
  configCall(config, { path: urls.serviceConfigBasic }, callback, (reply: BasicReply) => {
    const { http, https, ws, wss, httpPolicy } = reply.ports ?? {};
    const ports = new ServicePortsConfiguration(http, https, ws, wss, httpPolicy);
    config.markPortsUpdated(ports);
    return [
      new ServiceBasicConfiguration(
        reply.name,
        reply.url,
        ports,
        reply.csrf,
        reply.loginExpiration,
        reply.inactivityTimeout,
        reply.autocomplete,
        reply.relay,
      ),
    ];
  });
}

export function setBasicSettings(
  config: ServiceConfig,
  callback: Callback<
    [restart: boolean | undefined, settings: ServiceBasicConfiguration, conflicts?: number[]]
  >,
  settings: ServiceBasicConfiguration,
): void {
  if (!settings.ports) {
    callback(new ResponseStatus(false, GENERAL_ERROR));
    return;
  }
  const ports = { ...settings.ports }; // the caller may go on editing them before the answer is there
  const data = {
    name: settings.name,
    url: settings.url,
    http: ports.http,
    https: ports.https,
    ws: ports.ws,
    wss: ports.wss,
    csrf: settings.csrf,
    loginExpiration: settings.loginExpiration,
    inactivityTimeout: settings.inactivityTimeout,
    autocomplete: settings.autocomplete,
    relay: settings.relay,
    httpPolicy: ports.httpPolicy,
  };
  const request = { path: urls.serviceConfigBasic, method: 'POST', data } as const;
  const read = (): [settings: ServiceBasicConfiguration, conflicts?: number[]] => {
    config.markPortsUpdated(ports);
    return [settings];
  };
  configChange(config, request, callback, read, {
    readFailure: (reply, hasFailed) => {
      const [restart, conflicts] = readConflicts(reply);
      return hasFailed ? { results: [restart, settings, conflicts] } : {};
    },
  });
}

export function getUpdateSettings(
  config: ServiceConfig,
  callback: Callback<[settings: ServiceUpdateConfiguration]>,
): void {
  const read = ({ url, timeout }: { url?: string; timeout?: number }): [ServiceUpdateConfiguration] => [
    new ServiceUpdateConfiguration(url, timeout),
  ];
  configCall(config, { path: urls.serviceConfigUpdates }, callback, read);
}

export function setUpdateSettings(
  config: ServiceConfig,
  callback: Change<ServiceUpdateConfiguration>,
  settings: ServiceUpdateConfiguration,
): void {
  const { url, timeout } = settings;
  const request = { path: urls.serviceConfigUpdates, method: 'POST', data: { url, timeout } } as const;
  configChange(config, request, callback, () => [settings]);
}

type ExternalAuthReply = { type?: string; url?: string; username?: string; password?: string };

export function getExternalAuthSettings(
  config: ServiceConfig,
  callback: Callback<[settings: ServiceExternalAuthConfiguration]>,
): void {
  const read = (reply: ExternalAuthReply): [ServiceExternalAuthConfiguration] => {
    const { type, url, username: user, password } = reply;
    return [new ServiceExternalAuthConfiguration(type, { url, user, password })];
  };
  configCall(config, { path: urls.serviceConfigExternalAuth }, callback, read);
}

export function setExternalAuthSettings(
  config: ServiceConfig,
  callback: Change<ServiceExternalAuthConfiguration>,
  settings: ServiceExternalAuthConfiguration,
): void {
  const { type, url, user: username, password } = settings;
  const account = type === serviceExternalAuthTypes.qdm && { url, username, ...(password && { password }) };
  const request = {
    path: urls.serviceConfigExternalAuth,
    method: 'POST',
    data: { type, ...account },
  } as const;
  configChange(config, request, callback, () => [withoutPassword(settings)]);
}

type AdminReply = { username?: string; accessLevel?: string; localhostRestriction?: boolean };

export function getAdminSettings(
  config: ServiceConfig,
  callback: Callback<[settings: ServiceAdminConfiguration]>,
): void {
  const read = (reply: AdminReply): [ServiceAdminConfiguration] => {
    const { username, accessLevel, localhostRestriction } = reply;
    return [new ServiceAdminConfiguration(username, undefined, accessLevel ?? localhostRestriction)];
  };
  configCall(config, { path: urls.serviceConfigAdmin }, callback, read);
}

export function setAdminSettings(
  config: ServiceConfig,
  callback: Change<ServiceAdminConfiguration>,
  settings: ServiceAdminConfiguration,
): void {
  const { username, localhostRestriction, accessLevel, password } = settings;
  const data = { username, localhostRestriction, accessLevel, ...(password && { password }) };
  const request = { path: urls.serviceConfigAdmin, method: 'POST', data } as const;
  configChange(config, request, callback, () => [withoutPassword(settings)]);
}

/** The web service has it now, so nobody needs it here any more. */
const withoutPassword = <Settings extends { password: string }>(settings: Settings): Settings =>
  Object.assign(settings, { password: '' });
