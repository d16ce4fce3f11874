import { useState } from 'react';
import type * as KZWEB2 from '../../../../api-v2';
import ApplicationActions from '../../../actions/ApplicationActions';
import { PageSectionEditableItem } from '../../../common/pageSections/PageSectionEditableItem';
import { DeviceUtils } from '../../../libs/device/DeviceUtils';
import { formatString } from '../../../libs/UiUtils';
import { useStores } from '../../../libs/useStores';
import { countServers } from '../../../stores/aggregators/missingServers';
import { isCutOff } from '../../../stores/aggregators/Service';
import { stateContainer } from '../../../stores/container';
import { setWebServiceUrl } from '../../../stores/container/service';
import ServiceStore from '../../../stores/ServiceStore';
import { MessageDialogTypes } from '../../../types/MessageDialog';
import { openServersPage } from '../../../utils/openServersPage';
import { PageSectionAddressEditDialog } from './PageSectionAddressEditDialog';

/** The address of a web service. A desktop browser stays at the one that its page has come from. */
export function PageSectionAddressEdit({ service }: { service: KZWEB2.Service }) {
  const [isEditing, setIsEditing] = useState(false);
  const address = useStores(() => ServiceStore.getEnteredUrl(service));
  const edit = () => setIsEditing(true);

  const askAndEdit = () => {
    const count = countServers(service);
    if (count <= 1) return edit();
    ApplicationActions.showMessageDialog({
      title: service.name,
      message: formatString(KZ._('This action will affect {0} servers.'), [count]),
      type: MessageDialogTypes.CUSTOM,
      customCancelButtonText: KZ._("Don't Edit"),
      customOkButtonText: KZ._('Edit'),
      onOK: edit,
    });
  };
  const save = (typed: string) => {
    stateContainer.dispatch(setWebServiceUrl(service.slug, typed));
    openServersPage();
  };

  return (
    <>
      <PageSectionEditableItem
        name={KZ.N_('Address')}
        value={address}
        disabled={DeviceUtils.isBrowser()}
        onTap={askAndEdit}
      >
        {address}
      </PageSectionEditableItem>
      {isEditing && (
        <PageSectionAddressEditDialog
          address={address}
          canRepeat={isCutOff(service)}
          onChange={save}
          onDismiss={() => setIsEditing(false)}
        />
      )}
    </>
  );
}
