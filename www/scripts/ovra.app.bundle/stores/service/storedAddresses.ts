/*
 * Turns what is known of a web service's addresses into a plain document, and such documents back
 * into the details by service. On the way back, restoreAddresses first strips the addresses from
 * all details, then lays over them what readStoredService makes of each stored entry, matched by
 * slug. The small readers at the end take the members one by one and check their shape, so that an
 * entry from an earlier version can still be read.
 */
import { union } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import type { ListedRecorder } from '../../../api-v2/server/listedRecorders';
import { NetworkUtils } from '../../libs/connection/NetworkUtils';
import type { ServiceAddress } from '../../types/ServiceAddress';
import {
  documentIn,
  documentsIn,
  isStoredDocument,
  type StoredDocument,
  textIn,
  textsIn,
} from '../../types/StoredDocument';
import type { KnownAddresses } from './addressLists';
import type { DetailsByService, ServiceDetails } from './ServiceDetails';

/** What is kept of one web service from run to run. Members that are not known are left out. */
export function toStoredService(
  slug: string,
  { originalAddress, lastAddress, addresses, recorders, formerRecorders, secureAddresses }: KnownAddresses,
): StoredDocument {
  const { internal, detected, external, relay } = addresses ?? {};
  return {
    slug,
    ...(originalAddress && { originalAddress }),
    ...(lastAddress && { lastAddress }),
    ...(recorders && { recorders }),
    ...(formerRecorders && { formerRecorders }),
    ...(secureAddresses && { secureAddresses }),
    ...(addresses && {
      addresses: { internal, detected, ...(external && { external }), ...(relay && { relay }) },
    }),
  };
}

/** Puts the addresses of a stored document in the place of all that are known. */
export function restoreAddresses(known: DetailsByService, document: StoredDocument): DetailsByService {
  // Taking these members out by name leaves the rest of the details as they are. A service that
  // the document does not mention thus loses its addresses but keeps its entry.
  const others = Object.entries(known).map(
    ([
      key,
      { addresses, originalAddress, lastAddress, recorders, formerRecorders, secureAddresses, ...details },
    ]) => [key, details] as const,
  );
  const restored: Record<string, ServiceDetails> = Object.fromEntries(others);
  for (const stored of documentsIn(document, 'services')) {
    const key = textIn(stored, 'slug');
    // A slug that is not known yet gets a new entry, since spreading undefined adds nothing. If a
    // slug comes twice, the members of the later entry win.
    restored[key] = { ...restored[key], ...readStoredService(stored) };
  }
  return restored;
}

/** What the user entered counts only beside what the web service has named: it is found out anew otherwise. */
function readStoredService(stored: StoredDocument): KnownAddresses {
  const recorders = [
    ...readRecorders(stored, 'recorders'),
    ...textsIn(stored, 'serials').map((serial) => ({ id: '', serial })), // all that earlier versions have kept
  ];
  const formerRecorders = readRecorders(stored, 'formerRecorders');
  const lastAddress = addressIn(stored, 'lastAddress');
  // A relay's host is no address of the web service itself, so an HTTPS address there must not
  // count as a secure one. Without a stored relay, the host is compared with undefined and
  // differs.
  const isRelay = lastAddress?.hostname === addressIn(documentIn(stored, 'addresses'), 'relay')?.hostname;
  // Earlier versions have kept nothing but the last one.
  const last =
    lastAddress?.protocol === 'https' && !isRelay ? [NetworkUtils.buildAddressString(lastAddress)] : [];
  // The union keeps the last address from being listed twice where the stored list has it already.
  const secureAddresses = union(textsIn(stored, 'secureAddresses'), last);
  const known: KnownAddresses = {
    lastAddress,
    ...(recorders.length > 0 && { recorders }),
    ...(formerRecorders.length > 0 && { formerRecorders }),
    ...(secureAddresses.length > 0 && { secureAddresses }),
  };
  if (!isStoredDocument(stored.addresses)) return known;
  const { addresses } = stored;
  return {
    ...known,
    originalAddress: addressIn(stored, 'originalAddress'),
    addresses: new KZWEB2.ServiceAddresses(
      documentsIn(addresses, 'internal').map(readAddress),
      documentsIn(addresses, 'detected').map(readAddress),
      addressIn(addresses, 'external') ?? null,
      addressIn(addresses, 'relay') ?? null,
    ),
  };
}

const readRecorders = (stored: StoredDocument, name: string): readonly ListedRecorder[] =>
  documentsIn(stored, name).map((each) => ({ id: textIn(each, 'id'), serial: textIn(each, 'serial') }));

const addressIn = (document: StoredDocument, name: string): ServiceAddress | undefined =>
  isStoredDocument(document[name]) ? readAddress(documentIn(document, name)) : undefined;

function readAddress(stored: StoredDocument): ServiceAddress {
  // A port that is no number becomes 0.
  const port = typeof stored.port === 'number' ? stored.port : 0;
  const address = new KZWEB2.NetworkAddress(textIn(stored, 'protocol'), textIn(stored, 'hostname'), port);
  const path = textIn(stored, 'path');
  // The spread makes a plain object of the address, with its own fields and the path but without
  // the methods of its class.
  return path.startsWith('/') ? { ...address, path } : address;
}
