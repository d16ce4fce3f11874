import type { Identity } from '../../libs/connection/identity';
import type { PushClient } from '../../types/PushNotificationTypes';
import { documentIn, documentsIn, type StoredDocument, textIn, textsIn } from '../../types/StoredDocument';

/** As what the web service of an address knows this device. Earlier versions have stored no address with some. */
export type KnownClient = { address: string; id: string };

/** What a web service may go on notifying, since it couldn't be reached when the user left it. */
export type LeftClient = KnownClient & {
  /** Tells it from others once nobody else knows it any more. Without that, it hears of its end when the user adds it again. */
  identity?: Identity;
};

export const toKnownClient = ({ service, id }: PushClient): KnownClient => ({ address: service.hostUrl, id });

export const isSameClient = (one: KnownClient, other: KnownClient): boolean =>
  one.id === other.id && one.address === other.address;

export const readClient = (entry: StoredDocument): KnownClient => ({
  address: textIn(entry, 'address'),
  id: textIn(entry, 'id'),
});

export const readLeftClient = (entry: StoredDocument): LeftClient => ({
  ...readClient(entry),
  ...('identity' in entry && { identity: readIdentity(documentIn(entry, 'identity')) }),
});

const readIdentity = (document: StoredDocument): Identity => ({
  recorders: documentsIn(document, 'recorders').map((each) => ({
    id: textIn(each, 'id'),
    serial: textIn(each, 'serial'),
  })),
  waysIn: textsIn(document, 'waysIn'),
  secureAddresses: textsIn(document, 'secureAddresses'),
});
