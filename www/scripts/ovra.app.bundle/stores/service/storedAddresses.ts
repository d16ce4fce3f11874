import * as KZWEB2 from '../../../api-v2';
import type { ServiceAddress } from '../../types/ServiceAddress';
import {
  documentIn,
  documentsIn,
  isStoredDocument,
  type StoredDocument,
  textIn,
} from '../../types/StoredDocument';
import type { KnownAddresses } from './addressLists';

/** What is kept of one web service from run to run. */
export type StoredService = KnownAddresses & { slug: string };

/** Members that are not known are left out, those of the addresses, too. */
export function toStoredService(
  slug: string,
  { originalAddress, lastAddress, addresses }: KnownAddresses,
): StoredDocument {
  const { internal, detected, external, relay } = addresses ?? {};
  return {
    slug,
    ...(originalAddress && { originalAddress }),
    ...(lastAddress && { lastAddress }),
    ...(addresses && {
      addresses: { internal, detected, ...(external && { external }), ...(relay && { relay }) },
    }),
  };
}

/** What the user entered counts only beside what the web service has named: it is found out anew otherwise. */
export function readStoredService(stored: StoredDocument): KnownAddresses {
  const lastAddress = addressIn(stored, 'lastAddress');
  if (!isStoredDocument(stored.addresses)) return { lastAddress };
  const { addresses } = stored;
  return {
    lastAddress,
    originalAddress: addressIn(stored, 'originalAddress'),
    addresses: new KZWEB2.ServiceAddresses(
      documentsIn(addresses, 'internal').map(readAddress),
      documentsIn(addresses, 'detected').map(readAddress),
      addressIn(addresses, 'external') ?? null,
      addressIn(addresses, 'relay') ?? null,
    ),
  };
}

const addressIn = (document: StoredDocument, name: string): ServiceAddress | undefined =>
  isStoredDocument(document[name]) ? readAddress(documentIn(document, name)) : undefined;

function readAddress(stored: StoredDocument): ServiceAddress {
  const port = typeof stored.port === 'number' ? stored.port : 0;
  const address = new KZWEB2.NetworkAddress(textIn(stored, 'protocol'), textIn(stored, 'hostname'), port);
  const path = textIn(stored, 'path');
  return path.startsWith('/') ? { ...address, path } : address;
}
