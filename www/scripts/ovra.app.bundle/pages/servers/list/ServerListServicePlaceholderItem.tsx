/*
 * Draws the row of a web service, found by its key, in the list of servers. The address, the
 * status and whether recorders are known are read from the stores inside useStores, and from these
 * three follows what the row offers. A tap on the box tries the connection again or asks for the
 * log-in, while a tap on the row itself opens the details. Both hand on a ServicePlaceholder where
 * a page expects a server.
 */
import { Icons } from '../../../common/icons/Icons';
import { ListIconPrimary } from '../../../common/list/ListIcon';
import { ListItem } from '../../../common/list/ListItem';
import { useStores } from '../../../libs/useStores';
import { reconnectService } from '../../../monitors/startup/reconnectService';
import { getServiceStatus } from '../../../stores/aggregators/Service';
import ServerStore from '../../../stores/ServerStore';
import ServiceStore from '../../../stores/ServiceStore';
import { ServiceConnectionState } from '../../../types/ServiceConnectionState';
import { ServicePlaceholder } from '../../../types/ServicePlaceholder';
import { normaliseAddress } from '../add/addresses';
import { openLoginEditor, openServerDetails } from '../openServer';
import { ServerCheckbox } from './ServerCheckbox';
import { ServersListServicePlaceholderStatus } from './ServersListServicePlaceholderStatus';

const { connected, connecting, requiresAuth } = ServiceConnectionState;

type ServerListServicePlaceholderItemProps = { serviceKey: string; selected: boolean };

/** A web service that shows no recorders, or none that work: what keeps it from that, and a box to try again. */
export function ServerListServicePlaceholderItem({
  serviceKey,
  selected,
}: ServerListServicePlaceholderItemProps) {
  const shown = useStores(() => {
    const service = ServiceStore.getService(serviceKey);
    // The service may be removed while its row still stands. The row then draws nothing.
    if (!service) return undefined;
    const status = getServiceStatus(service);
    // Whoever wants one of the recorders that they have left off finds it under "All".
    const hasOthers = status === connected && ServerStore.getServersForService(service).length > 0;
    return { address: normaliseAddress(service.hostUrl), status, hasOthers };
  });
  // The selector hands out only what the row shows. The object itself is needed for the status
  // line and for the placeholders, so it is looked up again and needs its own check for absence.
  const service = ServiceStore.getService(serviceKey);
  if (!shown || !service) return null;

  const { address, status, hasOthers } = shown;
  const isConnecting = status === connecting;
  // Only a missing log-in needs the user. From any other state, such as disabled or error, the box
  // starts a new attempt by key.
  const connect = () =>
    status === requiresAuth ? openLoginEditor(new ServicePlaceholder(service)) : reconnectService(serviceKey);
  // While connecting, the box is busy and the row has no tap. With recorders known there is no box
  // at all, since the service is already connected.
  return (
    <ListItem
      left={<ListIconPrimary icon={Icons.server} />}
      lines={[address, <ServersListServicePlaceholderStatus key="status" service={service} />]}
      right={!hasOthers && <ServerCheckbox label={address} isBusy={isConnecting} onTap={connect} />}
      selected={selected}
      onTap={isConnecting ? undefined : () => openServerDetails(new ServicePlaceholder(service))}
    />
  );
}
