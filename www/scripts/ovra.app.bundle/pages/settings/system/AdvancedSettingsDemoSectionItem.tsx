import * as KZWEB2 from '../../../../api-v2';
import ApplicationActions from '../../../actions/ApplicationActions';
import ServerActions from '../../../actions/ServerActions';
import { PageSectionItem } from '../../../common/pageSections/PageSectionItem';
import { OemContent } from '../../../libs/OemContent';
import { PageTypes } from '../../../libs/PageTypes';
import { stateContainer } from '../../../stores/container';
import { addWebService } from '../../../stores/container/service';
import { showAllServers } from '../../servers/list/showAllServers';

/** Adds the demo web service, and leads to the page that shows how it fares. */
export const AdvancedSettingsDemoSectionItem = () => (
  <PageSectionItem name={KZ.N_('Demo')} onTap={addDemo}>
    {KZ._('Add demo server.')}
  </PageSectionItem>
);

function addDemo(): void {
  const { name, url } = OemContent.demo;
  const authType = KZWEB2.serviceAuthTypes.none;
  stateContainer.dispatch(
    addWebService({ name, url, authType, passthrough: true, username: '', password: '' }),
  );
  showAllServers();
  ServerActions.setIsMenuButton(false);
  ApplicationActions.changePage(PageTypes.servers);
}
