import { partition } from 'es-toolkit';
import { useEffect } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import { useStores } from '../../libs/useStores';
import PanelStore from '../../stores/PanelStore';
import ServerStore from '../../stores/ServerStore';
import { getServerKey } from '../../types/StoreUtils';
import { keepConnected } from '../reconnection/keepConnected';
import { ServerInitializer } from './ServerInitializer';
import { startIfKept } from './startIfKept';

type ServiceInitializerProps = { service: KZWEB2.Service };

/**
 * Keeps a web service, and every recorder of it that is in use, connected while it is mounted. Those come first for which
 * panels keep places, as the live page does at the start. Draws nothing.
 */
export function ServiceInitializer({ service }: ServiceInitializerProps) {
  useEffect(() => startIfKept(() => keepConnected(service)), [service]);

  const { enabledKeys } = useStores(() => ({
    enabledKeys: ServerStore.getServersForService(service)
      .filter(ServerStore.isEnabled)
      .map((server) => getServerKey(server)),
  }));
  // Effects run in this order, and only once: who is awaited later changes nothing.
  const awaitedKeys = [...PanelStore.getAwaitedServerKeys(), ...PanelStore.getAwaitedSoundKeys()];
  return partition(enabledKeys, (key) => awaitedKeys.includes(key))
    .flat()
    .map((key) => {
      const server = ServerStore.getServerByKey(key);
      return server && <ServerInitializer key={`server-initializer-${key}`} server={server} />;
    });
}
