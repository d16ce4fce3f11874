/*
 * Reads and writes four groups of settings of the web service: basic data with ports, updates,
 * external authentication and the administrator account. Getters build a settings object from the
 * reply, and setters send the caller's object and hand that same object back on success. The basic
 * settings also keep `config` informed of the ports in force through `markPortsUpdated`, both
 * after reading and after a successful change. The two groups with a password send it only if it
 * is filled in and clear it once the change has succeeded.
 */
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
import { flagOf, numberOf, recordOf, type Sent, textOf } from '../request/reading';
import { configCall, configChange, readConflicts } from './configCall';

const portsRecord = recordOf({
  http: numberOf,
  https: numberOf,
  ws: numberOf,
  wss: numberOf,
  httpPolicy: textOf,
});

export function getBasicSettings(
  config: ServiceConfig,
  callback: Callback<[settings: ServiceBasicConfiguration]>,
): void {
  configCall(config, { path: urls.serviceConfigBasic }, callback, (reply) => {
    // The reply may come without ports, hence the `?.` below; the constructor then receives
    // undefined values and fills in its defaults.
    const sent = portsRecord(reply.ports);
    const ports = new ServicePortsConfiguration(
      sent?.http,
      sent?.https,
      sent?.ws,
      sent?.wss,
      sent?.httpPolicy,
    );
    config.markPortsUpdated(ports);
    return [
      new ServiceBasicConfiguration(
        textOf(reply.name),
        textOf(reply.url),
        ports,
        flagOf(reply.csrf),
        numberOf(reply.loginExpiration),
        numberOf(reply.inactivityTimeout),
        flagOf(reply.autocomplete),
        flagOf(reply.relay),
      ),
    ];
  });
}

/**
 * The callback gets `conflicts` only when the change fails over ports that are already in use.
 */
export function setBasicSettings(
  config: ServiceConfig,
  callback: Callback<
    [restart: boolean | undefined, settings: ServiceBasicConfiguration, conflicts?: number[]]
  >,
  settings: ServiceBasicConfiguration,
): void {
  // Ports are required for the request, so their absence is reported at once, before anything is
  // sent and with no results beside the status.
  if (!settings.ports) {
    callback(new ResponseStatus(false, GENERAL_ERROR));
    return;
  }
  const ports = { ...settings.ports }; // the caller may go on editing them before the answer is there
  // The ports are sent side by side with the other values, although the service returns them
  // nested under `ports`.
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
  // Runs only after success, so refused ports are never marked. It marks the copy made above,
  // which holds exactly what was sent.
  const read = (): [settings: ServiceBasicConfiguration, conflicts?: number[]] => {
    config.markPortsUpdated(ports);
    return [settings];
  };
  configChange(config, request, callback, read, {
    // If `hasFailed` is set, the callback still gets the restart flag, the settings and the
    // conflicting ports. For port 80 taken, `conflicts` is `[80]`. Otherwise the empty object adds
    // no results.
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
  configCall(config, { path: urls.serviceConfigUpdates }, callback, ({ url, timeout }) => [
    new ServiceUpdateConfiguration(textOf(url), numberOf(timeout)),
  ]);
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

export function getExternalAuthSettings(
  config: ServiceConfig,
  callback: Callback<[settings: ServiceExternalAuthConfiguration]>,
): void {
  // The service calls the account `username`, the client calls it `user`; the setter below
  // translates in the other direction.
  const read = ({ type, url, username, password }: Sent): [ServiceExternalAuthConfiguration] => {
    const account = { url: textOf(url), user: textOf(username), password: textOf(password) };
    return [new ServiceExternalAuthConfiguration(textOf(type), account)];
  };
  configCall(config, { path: urls.serviceConfigExternalAuth }, callback, read);
}

export function setExternalAuthSettings(
  config: ServiceConfig,
  callback: Change<ServiceExternalAuthConfiguration>,
  settings: ServiceExternalAuthConfiguration,
): void {
  const { type, url, user: username, password } = settings;
  // For any type but `qdm` this is `false`, and spreading `false` adds nothing, so only `type` is
  // sent. An empty password is left out instead of being sent as empty.
  const account = type === serviceExternalAuthTypes.qdm && { url, username, ...(password && { password }) };
  const request = {
    path: urls.serviceConfigExternalAuth,
    method: 'POST',
    data: { type, ...account },
  } as const;
  // `withoutPassword` is a constant declared at the end of the module. That works because it is
  // first needed when a reply arrives, long after the module has loaded.
  configChange(config, request, callback, () => [withoutPassword(settings)]);
}

export function getAdminSettings(
  config: ServiceConfig,
  callback: Callback<[settings: ServiceAdminConfiguration]>,
): void {
  const read = ({ username, accessLevel, localhostRestriction }: Sent): [ServiceAdminConfiguration] => {
    // Newer replies name an access level, older ones only the flag, and the constructor accepts
    // either. With `localhostRestriction: true` alone, the level becomes `localhostOnly`.
    const access = textOf(accessLevel) ?? flagOf(localhostRestriction);
    return [new ServiceAdminConfiguration(textOf(username), undefined, access)];
  };
  configCall(config, { path: urls.serviceConfigAdmin }, callback, read);
}

export function setAdminSettings(
  config: ServiceConfig,
  callback: Change<ServiceAdminConfiguration>,
  settings: ServiceAdminConfiguration,
): void {
  const { username, localhostRestriction, accessLevel, password } = settings;
  // Both forms of the restriction are sent, so that services of different age find the one they
  // know. Without a password the field is missing and the service keeps the current one.
  const data = { username, localhostRestriction, accessLevel, ...(password && { password }) };
  const request = { path: urls.serviceConfigAdmin, method: 'POST', data } as const;
  // The password is cleared in the caller's object, so sending the same settings again does not
  // set it a second time.
  configChange(config, request, callback, () => [withoutPassword(settings)]);
}

/** The web service has it now, so nobody needs it here any more. */
const withoutPassword = <Settings extends { password: string }>(settings: Settings): Settings =>
  Object.assign(settings, { password: '' });
