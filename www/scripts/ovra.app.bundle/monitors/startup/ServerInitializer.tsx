import { useEffect } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import { beginInTurn } from './beginInTurn';
import { bringUpServer } from './bringUpServer';
import { startIfKept } from './startIfKept';

type ServerInitializerProps = { server: KZWEB2.Server };

/** Keeps a recorder logged in for as long as it is mounted. Draws nothing. */
export function ServerInitializer({ server }: ServerInitializerProps) {
  useEffect(() => startIfKept(() => beginInTurn(server, (leave) => bringUpServer(server, leave))), [server]);
  return null;
}
