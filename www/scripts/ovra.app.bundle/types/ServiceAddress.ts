import type * as KZWEB2 from '../../api-v2';

/** Where a web service lies. `path` is there when that isn't the top of the host, and ends in "/". */
export type ServiceAddress = KZWEB2.NetworkAddress & { readonly path?: string };
