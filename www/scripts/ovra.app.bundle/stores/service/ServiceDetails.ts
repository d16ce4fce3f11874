import type * as KZWEB2 from '../../../api-v2';
import type { SearchFailure } from '../../libs/connection/findWebService';
import type { AddressType } from '../../types/AddressType';
import type { KnownAddresses } from './addressLists';

/** What there is to install of a web service, as far as known. */
export type ServiceUpdate = {
  version?: KZWEB2.ServiceVersion;
  /** Whether the page that updates the web service can be opened from here. */
  canDirectRequest?: boolean;
};

/** What was found out about a web service. A member is missing until then. */
export type ServiceDetails = KnownAddresses & {
  /** The log-in to the web service itself. */
  auth?: { loggedIn: boolean };
  /** When the resource key was last obtained, in milliseconds since 1970. */
  resourceKeyTime?: number;
  version?: KZWEB2.ServiceVersion;
  update?: ServiceUpdate;
  /** The kind of the address in use. */
  addressType?: AddressType;
  /** Why the web service wasn't found the last time. */
  searchFailure?: SearchFailure;
  /** Whether the web service delivers push notifications through Firebase Cloud Messaging. */
  fcmCapability?: boolean;
};

/** By service key. */
export type DetailsByService = Readonly<Record<string, ServiceDetails>>;
