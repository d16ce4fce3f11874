/*
 * Lets administrators read and change the web service's own settings over HTTP. A GET copies
 * values out of the configuration that the site shares; a POST turns form fields into text,
 * numbers and flags with the small readers at the end and writes them back. Logging, updates and
 * accounts are stored at once, while ports go through a check for conflicts that can refuse the
 * whole change. Restoring the defaults ends in the same refusal when ports conflict.
 */
import {
  configAccessLevel,
  serviceExternalAuthTypes,
} from '../../www/scripts/api-v2/head/serviceConfigTypes';
import { asDownload, byMethod, type DemoReply, type RouteTable, succeed } from '../http';
import { Refusal } from '../Refusal';
import { readWholeNumber } from '../readWholeNumber';
import type { Site } from '../Site';
import { type PortNumbers, portNames } from './Ports';
import type { Settings } from './Settings';

/** What can be set for the web service itself. Each change answers whether it waits for a restart. */
export const settingRoutes = (site: Site): RouteTable => ({
  serviceConfigLogging: byMethod({
    // The level belongs to the log itself and not to the stored logging settings, so reading joins
    // the two and a change splits them again.
    GET: () => succeed({ ...site.configuration.settings.logging, level: site.configuration.log.level }),
    POST: ({ data }) => {
      site.configuration.settings.logging = {
        type: textIn(data, 'type'),
        interval: numberIn(data, 'interval'),
        count: numberIn(data, 'count'),
      };
      site.configuration.log.level = numberIn(data, 'level');
      return succeed({ restart: false });
    },
  }),

  serviceConfigLoggingFile: ({ data }) => {
    // Without a "lines" field the log gets undefined instead of a number, so an absent limit is
    // not mistaken for zero lines.
    const log = site.configuration.log.read(data.has('lines') ? numberIn(data, 'lines') : undefined);
    if (data.get('format') !== 'text') return succeed({ log });
    return { body: log, headers: data.get('download') === 'true' ? asDownload('web-service.log') : {} };
  },

  serviceConfigBasic: byMethod({
    GET: async () => {
      const { basic, httpPolicy } = site.configuration.settings;
      // The HTTP policy is stored beside the basic settings but told among the ports.
      return succeed({ ...basic, ports: { ...(await site.configuration.ports.numbers()), httpPolicy } });
    },
    POST: async ({ data }) => {
      const { settings, ports } = site.configuration;
      // All fields of the form are read before the ports are touched: when a reader throws, no
      // port has changed yet.
      const basic = readBasicSettings(data);
      const conflicts = await ports.change(readPorts(data));
      // With a conflict the handler leaves here, so neither the basic settings nor the HTTP policy
      // are stored.
      if (conflicts.length > 0) return refusePorts(conflicts);
      const httpPolicy = textIn(data, 'httpPolicy');
      // This has to be compared before the assignment below; afterwards the old policy is gone and
      // both sides would be equal.
      const restart = ports.areChanged || httpPolicy !== settings.httpPolicy;
      Object.assign(settings, { basic, httpPolicy });
      return succeed({ restart });
    },
  }),

  serviceConfigUpdates: byMethod({
    GET: () => succeed(site.configuration.settings.updates),
    POST: ({ data }) => {
      site.configuration.settings.updates = { url: textIn(data, 'url'), timeout: numberIn(data, 'timeout') };
      return succeed({ restart: false });
    },
  }),

  serviceConfigExternalAuth: byMethod({
    GET: () => {
      const { type, ...account } = site.configuration.settings.externalAuth;
      // The account is told only while that type is chosen. Otherwise the spread of false adds no
      // field.
      return succeed({ type, ...(type === serviceExternalAuthTypes.qdm && account) });
    },
    POST: ({ data }) => {
      const { externalAuth } = site.configuration.settings;
      const { none, qdm } = serviceExternalAuthTypes;
      if (data.get('type') === qdm) {
        const [url, username] = [textIn(data, 'url'), textIn(data, 'username')];
        // A missing password keeps the stored one. An empty one counts as given and replaces it,
        // since ?? falls back only on null.
        const password = data.get('password') ?? externalAuth.password;
        Object.assign(externalAuth, { type: qdm, url, username, password });
      } else externalAuth.type = none;
      // The object was changed in place, so this is the new type, held against the log-in that the
      // site has now. Choosing another type and then the first one again therefore asks for no
      // restart.
      return succeed({ restart: externalAuth.type !== site.serviceLogin });
    },
  }),

  serviceConfigAdmin: byMethod({
    GET: () => {
      const { username, accessLevel } = site.configuration.settings.admin;
      const localhostRestriction = accessLevel === configAccessLevel.localhostOnly;
      return succeed({ username, accessLevel, localhostRestriction });
    },
    POST: ({ data }) => {
      const { admin } = site.configuration.settings;
      const username = data.get('username');
      // A missing and an empty name are both refused, before anything is stored.
      if (!username) throw new Refusal('The account needs a name.');
      const [accessLevel, password] = [textIn(data, 'accessLevel'), data.get('password') ?? admin.password];
      site.configuration.settings.admin = { username, accessLevel, password };
      return succeed({ restart: false });
    },
  }),

  serviceRestoreDefaults: async ({ data }) => {
    const conflicts = await site.configuration.restoreDefaults(isSet(data, 'excludePorts'));
    return conflicts.length > 0 ? refusePorts(conflicts) : succeed({ restart: true });
  },
});

const readBasicSettings = (data: URLSearchParams): Settings['basic'] => ({
  name: textIn(data, 'name'),
  url: textIn(data, 'url'),
  csrf: isSet(data, 'csrf'),
  loginExpiration: numberIn(data, 'loginExpiration'),
  inactivityTimeout: numberIn(data, 'inactivityTimeout'),
  autocomplete: isSet(data, 'autocomplete'),
  relay: isSet(data, 'relay'),
});

/**
 * Returns only when each port named in portNames has passed the check, so the zeros are mere
 * starting values: 0 and 65536 are refused, 1 and 65535 are taken.
 */
function readPorts(data: URLSearchParams): PortNumbers {
  const ports = { http: 0, https: 0, ws: 0, wss: 0 };
  for (const name of portNames) {
    ports[name] = numberIn(data, name);
    if (ports[name] < 1 || ports[name] > 65_535) throw new Refusal(`There is no port ${ports[name]}.`);
  }
  return ports;
}

/** Nothing has changed, so nothing waits for a restart either. */
const refusePorts = (conflicts: readonly number[]): DemoReply => ({
  status: 409,
  body: { success: false, errorText: 'A port is taken already.', restart: false, conflicts },
});

const textIn = (data: URLSearchParams, name: string) => data.get(name) ?? '';
const numberIn = (data: URLSearchParams, name: string) => readWholeNumber(textIn(data, name));
/**
 * Only the exact text "true" counts. A missing field, "1" or "True" all mean false.
 */
const isSet = (data: URLSearchParams, name: string) => data.get(name) === 'true';
