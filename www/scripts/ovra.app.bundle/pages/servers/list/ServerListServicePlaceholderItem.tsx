import { Icons } from '../../../common/icons/Icons';
import { ListIconPrimary } from '../../../common/list/ListIcon';
import { ListItem } from '../../../common/list/ListItem';
import { useStores } from '../../../libs/useStores';
import { reconnectService } from '../../../monitors/startup/reconnectService';
import ServiceStore from '../../../stores/ServiceStore';
import { ServiceConnectionState } from '../../../types/ServiceConnectionState';
import { ServicePlaceholder } from '../../../types/ServicePlaceholder';
import { openLoginEditor, openServerDetails } from '../openServer';
import { getServiceState } from './connectionStates';
import { ServerCheckbox } from './ServerCheckbox';
import { ServersListServicePlaceholderStatus } from './ServersListServicePlaceholderStatus';

type ServerListServicePlaceholderItemProps = { serviceKey: string; selected: boolean };

/** A web service that shows no recorders, or none that work: what keeps it from that, and a box to try again. */
export function ServerListServicePlaceholderItem({
  serviceKey,
  selected,
}: ServerListServicePlaceholderItemProps) {
  const shown = useStores(() => {
    const service = ServiceStore.getService(serviceKey);
    return service && { address: service.url(), status: getServiceState(service) };
  });
  const service = ServiceStore.getService(serviceKey);
  if (!shown || !service) return null;

  const { address, status } = shown;
  const isConnecting = status === ServiceConnectionState.connecting;
  const connect = () =>
    status === ServiceConnectionState.requiresAuth
      ? openLoginEditor(new ServicePlaceholder(service))
      : reconnectService(serviceKey);
  return (
    <ListItem
      left={<ListIconPrimary icon={Icons.server} />}
      lines={[address, <ServersListServicePlaceholderStatus key="status" service={service} />]}
      right={<ServerCheckbox label={address} isBusy={isConnecting} onTap={connect} />}
      selected={selected}
      onTap={isConnecting ? undefined : () => openServerDetails(new ServicePlaceholder(service))}
    />
  );
}
