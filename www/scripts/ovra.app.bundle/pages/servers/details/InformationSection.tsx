import type * as KZWEB2 from '../../../../api-v2';
import { PageSection } from '../../../common/pageSections/PageSection';
import { PageSectionItem } from '../../../common/pageSections/PageSectionItem';
import { useStores } from '../../../libs/useStores';
import { getServerState } from '../../../stores/aggregators/Server';
import ServerStore from '../../../stores/ServerStore';
import ServiceStore from '../../../stores/ServiceStore';
import { ConnectionText, ConnectionTypes } from '../../../types/ConnectionTypes';
import { isServicePlaceholder } from '../../../types/ServicePlaceholder';
import { ServersListServicePlaceholderStatus } from '../list/ServersListServicePlaceholderStatus';

/** What is known of a recorder, or of a web service. */
export function InformationSection({ server }: { server: KZWEB2.Server }) {
  const { service } = server;
  const { status, serverVersion, serviceVersion } = useStores(() => ({
    status: ServerStore.getUserData(server) ? getServerState(server) : ConnectionTypes.unknown,
    serverVersion: server.detailInfo?.version,
    serviceVersion: ServiceStore.getVersion(service)?.toString(),
  }));
  const isAboutService = !serviceVersion || isServicePlaceholder(server);
  return (
    <PageSection header={KZ.N_('Information')}>
      <PageSectionItem name={KZ.N_('Connection Status')} disabled>
        {isAboutService ? (
          <ServersListServicePlaceholderStatus service={service} />
        ) : (
          KZ._(ConnectionText[status])
        )}
      </PageSectionItem>
      <PageSectionItem name={KZ.N_('Server Version')} disabled>
        {serverVersion || KZ._('N/A')}
      </PageSectionItem>
      <PageSectionItem name={KZ.N_('Service Version')} disabled>
        {serviceVersion || KZ._('N/A')}
      </PageSectionItem>
    </PageSection>
  );
}
