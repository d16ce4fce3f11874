import { endingWith } from '@brinmoor/renderer/endingWith';
import * as KZWEB2 from '../../../api-v2';
import { isStoredDocument } from '../../types/StoredDocument';

/** Milliseconds. Longer than the start waits: a slow answer is better late than never. */
const VERSION_TIMEOUT = 30_000;

export type ServiceVersions = { currentVersion: KZWEB2.ServiceVersion; latestVersion: KZWEB2.ServiceVersion };

/** Asks a web service for its version and the latest one that it could update to. */
export async function readServiceVersion(
  serviceUrl: string,
  timeout = VERSION_TIMEOUT,
  signal?: AbortSignal,
): Promise<ServiceVersions | undefined> {
  try {
    const response = await fetch(`${serviceUrl}${KZWEB2.urls.version}?output=json`, {
      cache: 'no-store',
      signal: endingWith(AbortSignal.timeout(timeout), signal).signal,
    });
    const reply: unknown = response.ok && (await response.json());
    const currentVersion = isStoredDocument(reply) && toVersion(reply.version);
    if (!currentVersion) return undefined;
    return {
      currentVersion,
      latestVersion: toVersion(reply.availableVersion) ?? new KZWEB2.ServiceVersion(),
    };
  } catch {
    return undefined; // no reply, or none that is JSON
  }
}

function toVersion(text: unknown): KZWEB2.ServiceVersion | undefined {
  if (typeof text !== 'string' || !/^\d+(\.\d+){3}$/.test(text)) return undefined;
  const version = new KZWEB2.ServiceVersion();
  version.populateFromString(text);
  return version;
}
