import { useEffect } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import { runLater } from '../../libs/flux/runLater';
import type { PageType } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import ServerPageStore from '../../stores/ServerPageStore';
import { isServicePlaceholder } from '../../types/ServicePlaceholder';
import { getServerKey, getServiceKey } from '../../types/StoreUtils';
import { giveWay } from '../../utils/giveWay';
import { openServersPage } from '../../utils/openServersPage';

export type Target = {
  /** That of the recorder or, for a placeholder, of the web service. */
  key: string;
  server: KZWEB2.Server;
};

/** Gives what a page is about. Where that is gone, or was never chosen, the page gives way to the one before. */
export function useTarget(page: PageType): Target | undefined {
  const key = useStores(() => {
    const server = ServerPageStore.getTargetServer();
    return server && (isServicePlaceholder(server) ? getServiceKey(server.service) : getServerKey(server));
  });
  useEffect(() => {
    if (key === null) runLater(() => giveWay(page, openServersPage));
  }, [page, key]);
  const server = ServerPageStore.getTargetServer();
  return key !== null && server ? { key, server } : undefined;
}
