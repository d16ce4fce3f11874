import { endingWith } from '@brinmoor/renderer/endingWith';
import * as KZWEB2 from '../../../api-v2';
import { parseJson } from '../../../api-v2/request/replyText';
import { isStoredDocument } from '../../types/StoredDocument';

/** The oldest web service that the application works with. */
export const MIN_SUPPORTED_VERISON = new KZWEB2.ServiceVersion(7, 6, 0, 0);

/** Milliseconds that a web service has to tell its version. On a slow road, four ways there and back may take some seconds. */
const VERSION_TIMEOUT = 10_000;

export type ServiceVersions = { currentVersion: KZWEB2.ServiceVersion; latestVersion: KZWEB2.ServiceVersion };

/** The versions of a web service, and the address that they came from: the one that was asked, or behind a redirect. */
export type VersionAnswer = ServiceVersions & { address: string };

/** Asks a web service for its version and the latest one that it could update to. Fails where there is none: nobody else tells any. */
export async function readServiceVersion(serviceUrl: string, signal?: AbortSignal): Promise<VersionAnswer> {
  const response = await fetch(`${serviceUrl}${KZWEB2.urls.version}?output=json`, {
    cache: 'no-store',
    signal: endingWith(AbortSignal.timeout(VERSION_TIMEOUT), signal).signal,
  });
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  const reply: unknown = parseJson(await response.text());
  const currentVersion = isStoredDocument(reply) && toVersion(reply.version);
  if (!currentVersion) throw new Error('No version in the reply');
  return {
    address: response.redirected ? response.url.replace(/[^/]*(\?.*)?$/, '') : serviceUrl,
    currentVersion,
    latestVersion: toVersion(reply.availableVersion) ?? new KZWEB2.ServiceVersion(),
  };
}

function toVersion(text: unknown): KZWEB2.ServiceVersion | undefined {
  if (typeof text !== 'string' || !/^\d+(\.\d+){3}$/.test(text)) return undefined;
  const version = new KZWEB2.ServiceVersion();
  version.populateFromString(text);
  return version;
}
