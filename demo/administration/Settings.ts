import {
  configAccessLevel,
  httpPolicy,
  serviceExternalAuthTypes,
  serviceLogFileIntervalTypes,
} from '../../www/scripts/api-v2/head/serviceConfigTypes';
import type { DemoOptions } from '../steering';

type Account = { username: string; password: string };

/** What administrators can set, apart from connections, ports and certificates. The names are those of the replies. */
export type Settings = {
  /** How old log files are kept. This web service has none. */
  logging: { type: string; interval: number; count: number };
  basic: {
    name: string;
    url: string;
    csrf: boolean;
    loginExpiration: number;
    inactivityTimeout: number;
    autocomplete: boolean;
    relay: boolean;
  };
  /** One of `httpPolicy`. Like the log-in, it holds from the next restart on. */
  httpPolicy: string;
  updates: { url: string; timeout: number };
  externalAuth: Account & { type: 'none' | 'qdm'; url: string };
  admin: Account & { accessLevel: string };
};

export const settingsAtStart = ({
  name = 'Harbour Logistics',
  serviceLogin = serviceExternalAuthTypes.none,
  throughRelay = false,
  protocol,
}: DemoOptions): Settings => ({
  logging: { type: serviceLogFileIntervalTypes.weeks, interval: 1, count: 4 },
  basic: {
    name,
    url: '',
    csrf: true,
    loginExpiration: 30,
    inactivityTimeout: 0,
    autocomplete: false,
    relay: throughRelay,
  },
  httpPolicy: protocol === 'https' ? httpPolicy.disabled : httpPolicy.none,
  updates: { url: 'https://updates.example.test/web-service.json', timeout: 30 },
  externalAuth: { type: serviceLogin, url: 'https://manager.example.test/auth', username: '', password: '' },
  admin: { username: 'admin', password: 'service', accessLevel: configAccessLevel.noRelay },
});
