import { useEffect } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import { beginOneByOne } from './beginOneByOne';
import { bringUpServer } from './bringUpServer';
import { startIfKept } from './startIfKept';

type ServerInitializerProps = { server: KZWEB2.Server };

/** Keeps a recorder logged in for as long as it is mounted. Draws nothing. */
export function ServerInitializer({ server }: ServerInitializerProps) {
  useEffect(() => startIfKept(() => beginOneByOne(server, () => bringUpServer(server))), [server]);
  return null;
}
