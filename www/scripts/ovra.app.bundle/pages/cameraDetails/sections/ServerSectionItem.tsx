/*
 * Names the recorder a camera belongs to and opens its details on a tap, as long as ServerStore
 * still has it.
 */
import { PageSectionItem } from '../../../common/pageSections/PageSectionItem';
import { useStores } from '../../../libs/useStores';
import ServerStore from '../../../stores/ServerStore';
import type { Camera } from '../../../types/Camera';
import { openServerDetails } from '../../servers/openServer';

/** The recorder of a camera. Leads to its details. */
export function ServerSectionItem({ camera: { server: name, serverKey } }: { camera: Camera }) {
  const isKnown = useStores(() => ServerStore.getServerByKey(serverKey) !== undefined);
  const open = () => {
    // Looked up anew at the tap, as the server may have changed or gone since the row was drawn.
    const server = ServerStore.getServerByKey(serverKey);
    if (server) openServerDetails(server);
  };
  return (
    <PageSectionItem name={KZ.N_('Server')} disabled={!isKnown} onTap={open}>
      {name}
    </PageSectionItem>
  );
}
