import type * as KZWEB2 from '../../../../api-v2';
import ApplicationActions from '../../../actions/ApplicationActions';
import { BackButton } from '../../../header/BackButton';
import { DeleteButton } from '../../../header/DeleteButton';
import { Toolbar } from '../../../header/Toolbar';
import { DeviceUtils } from '../../../libs/device/DeviceUtils';
import { formatString } from '../../../libs/UiUtils';
import { useStores } from '../../../libs/useStores';
import { follow } from '../../../stores/aggregators/follow';
import { countServers } from '../../../stores/aggregators/missingServers';
import { stateContainer } from '../../../stores/container';
import { deleteWebService } from '../../../stores/container/service';
import { MessageDialogTypes } from '../../../types/MessageDialog';
import { openServersPage } from '../../../utils/openServersPage';

/** A web service is deleted with all its recorders: the question says which one it is, and how many they are. */
function confirmDeletion(service: KZWEB2.Service): void {
  const count = countServers(service);
  ApplicationActions.showMessageDialog({
    title: service.name,
    message:
      count > 1
        ? formatString(KZ._('This action will remove {0} servers.'), [count])
        : KZ._('Are you sure you want to remove this server?'),
    type: MessageDialogTypes.CUSTOM,
    customCancelButtonText: KZ._("Don't Remove"),
    customOkButtonText: KZ._('Remove'),
    onOK() {
      openServersPage();
      stateContainer.dispatch(deleteWebService(service.slug));
    },
  });
}

export const ServerDetailsToolbar = ({ server }: { server?: KZWEB2.Server }) => (
  <Toolbar
    left={[<BackButton key="back" />]}
    title={useStores(() => server && follow(server).name)}
    right={[
      server && !DeviceUtils.isBrowser() && (
        <DeleteButton key="delete" onTap={() => confirmDeletion(server.service)} />
      ),
    ]}
  />
);
