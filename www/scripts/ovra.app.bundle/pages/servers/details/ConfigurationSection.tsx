import type * as KZWEB2 from '../../../../api-v2';
import { PageSection } from '../../../common/pageSections/PageSection';
import { PageSectionItem } from '../../../common/pageSections/PageSectionItem';
import { PageSectionToggleItem } from '../../../common/pageSections/PageSectionToggleItem';
import { getAvailableLoginTypes, getLoginType } from '../../../libs/connection/LoginUtils';
import { useStores } from '../../../libs/useStores';
import { reconnectService } from '../../../monitors/startup/reconnectService';
import { getServerState } from '../../../stores/aggregators/Server';
import { getServiceStatus } from '../../../stores/aggregators/Service';
import ServerStore from '../../../stores/ServerStore';
import ServiceStore from '../../../stores/ServiceStore';
import { ConnectionTypes } from '../../../types/ConnectionTypes';
import { ServerLoginInfo } from '../../../types/ServerLoginTypes';
import { ServiceConnectionState } from '../../../types/ServiceConnectionState';
import { isServicePlaceholder } from '../../../types/ServicePlaceholder';
import { openServersPage } from '../../../utils/openServersPage';
import { openLoginEditor } from '../openServer';
import { switchServer } from '../switchServer';
import { PageSectionAddressEdit } from './PageSectionAddressEdit';

/** What the user decides about a recorder and its web service. */
export function ConfigurationSection({ server }: { server: KZWEB2.Server }) {
  const { isOn, loginType, isServiceKnown } = useStores(() => {
    const userData = ServerStore.getUserData(server);
    const loginTypes = getAvailableLoginTypes(server, ServiceStore.getUserData(server.service));
    return {
      isOn: isSwitchedOn(server),
      loginType: getLoginType(userData, loginTypes),
      isServiceKnown: ServiceStore.getVersion(server.service) !== undefined,
    };
  });
  const switchConnection = () => {
    if (!isServicePlaceholder(server)) return switchServer(server);
    reconnectService(server.service.slug);
    openServersPage();
  };
  return (
    <PageSection header={KZ.N_('Configuration')}>
      <PageSectionToggleItem
        name={KZ.N_('Connection')}
        active={isOn}
        // A web service can't be switched off here: each of its recorders has a switch of its own.
        disabled={!isServiceKnown || (isOn && isServicePlaceholder(server))}
        onToggle={switchConnection}
      >
        {KZ._('Enable/disable server connection.')}
      </PageSectionToggleItem>
      <PageSectionAddressEdit service={server.service} />
      <PageSectionItem name={KZ.N_('Login')} disabled={!isServiceKnown} onTap={() => openLoginEditor(server)}>
        {KZ._(ServerLoginInfo[loginType].display)}
      </PageSectionItem>
    </PageSection>
  );
}

function isSwitchedOn(server: KZWEB2.Server): boolean {
  if (!isServicePlaceholder(server))
    return ServerStore.isEnabled(server) && getServerState(server) !== ConnectionTypes.loginRequired;
  const { service } = server;
  return (
    getServiceStatus(service) === ServiceConnectionState.connected && ServerStore.hasEnabledServer(service)
  );
}
