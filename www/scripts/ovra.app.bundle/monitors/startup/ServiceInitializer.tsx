import { useEffect } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import { useStores } from '../../libs/useStores';
import ServerStore from '../../stores/ServerStore';
import { getServerKey } from '../../types/StoreUtils';
import { keepConnected } from '../reconnection/keepConnected';
import { ServerInitializer } from './ServerInitializer';
import { startIfKept } from './startIfKept';

type ServiceInitializerProps = { service: KZWEB2.Service };

/** Keeps a web service, and every recorder of it that is in use, connected while it is mounted. Draws nothing. */
export function ServiceInitializer({ service }: ServiceInitializerProps) {
  useEffect(() => startIfKept(() => keepConnected(service)), [service]);

  const { enabledKeys } = useStores(() => ({
    enabledKeys: ServerStore.getServersForService(service)
      .filter(ServerStore.isEnabled)
      .map((server) => getServerKey(server)),
  }));
  return enabledKeys.map((key) => {
    const server = ServerStore.getServerByKey(key);
    return server && <ServerInitializer key={`server-initializer-${key}`} server={server} />;
  });
}
