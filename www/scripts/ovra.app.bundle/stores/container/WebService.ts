import * as KZWEB2 from '../../../api-v2';
import { schemeOf } from '../../libs/connection/enteredAddress';
import { generateShortId } from '../../libs/GeneralUtils';
import type { MigratedService } from '../../types/MigratedService';
import { documentIn, flagIn, type StoredDocument, textIn } from '../../types/StoredDocument';

/** One web service of the user, with what the user has set for it. */
export type WebService = Required<MigratedService>;

/** What the user enters to add a web service. */
export type NewWebService = {
  url: string;
  name?: string;
  /** The log-in that the web service itself wants. */
  authType: string;
  /** Whether its recorders are used without a log-in. */
  passthrough: boolean;
  /** For the web service where it wants a log-in, else for its recorders. */
  username: string;
  password: string;
};

/** The log-in that the user enters is the web service's own, or else that of its recorders. */
export function createWebService({
  authType,
  passthrough,
  username,
  password,
  ...options
}: NewWebService): WebService {
  const { none, unknown } = KZWEB2.serviceAuthTypes;
  const hasOwnLogin = authType !== none && authType !== unknown;
  const login = (isUsed: boolean) => (isUsed ? { username, password } : { username: '', password: '' });
  const isForService = hasOwnLogin && username !== '';
  const isForServers = !hasOwnLogin && !passthrough && username !== '';
  const url = toUrl(options.url);
  return {
    slug: generateShortId(),
    url,
    name: options.name ?? '',
    protocol: schemeOf(url),
    auth: { enabled: isForService, ...login(isForService) },
    // Of several recorders the user chooses: a site may have hundreds, and each would be sent the password.
    serverDefaults: { useCredentials: isForServers, ...login(isForServers), enableAllServers: false },
  };
}

/** Reads what an earlier run, or a backup, has kept. */
export function readWebService(stored: StoredDocument): WebService {
  const [auth, serverDefaults] = [documentIn(stored, 'auth'), documentIn(stored, 'serverDefaults')];
  const [slug, url] = [textIn(stored, 'slug'), toUrl(textIn(stored, 'url'))];
  return {
    slug: isUsableSlug(slug) ? slug : generateShortId(),
    url,
    name: textIn(stored, 'name'),
    protocol: textIn(stored, 'protocol') || schemeOf(url),
    auth: {
      enabled: flagIn(auth, 'enabled'),
      username: textIn(auth, 'username'),
      password: textIn(auth, 'password'),
    },
    serverDefaults: {
      useCredentials: flagIn(serverDefaults, 'useCredentials'),
      username: textIn(serverDefaults, 'username'),
      password: textIn(serverDefaults, 'password'),
      enableAllServers: flagIn(serverDefaults, 'enableAllServers'),
    },
  };
}

/** The keys of all that belongs to a web service begin with its slug, and records have "toString" and its like already. */
const isUsableSlug = (slug: string): boolean => /^[^/|]+$/.test(slug) && !(slug in Object.prototype);

/** What a backup holds of a web service when it is to hold no log-ins. */
export const withoutCredentials = ({ auth, serverDefaults, ...service }: WebService): object => ({
  ...service,
  serverDefaults: { enableAllServers: serverDefaults.enableAllServers },
});

/**
 * An entered address, without a log-in inside: browsers refuse that, and addresses are stored for all to read. Nor
 * with a query, or the name of a page, as in what is copied from a desktop's browser: both would stand between the address and the
 * paths behind it. Nor with the zeros by which some recorders write "192.168.001.010": parsers take those for octal numbers.
 */
export const toUrl = (entered: string): string =>
  entered
    .trim()
    .replace(/^(https?:\/\/)?[^/]*@/i, '$1')
    .replace(/[?#].*/s, '')
    .replace(/([^/]\/)[^/]*\.(web|html)$/i, '$1')
    .replace(/^(https?:\/\/)?\d+(\.\d+){3}(?![^:/])/i, (address) => address.replace(/\b0+(?=\d)/g, ''));
