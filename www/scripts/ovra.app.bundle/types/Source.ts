import type * as KZWEB2 from '../../api-v2';

/** What calls are made to. */
export type Source = KZWEB2.Service | KZWEB2.Server;
