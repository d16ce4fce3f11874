/*
 * Draws a row whose tap dispatches a web service to the state container, built from the name and
 * address in OemContent.demo and without a log-in, and then changes the page.
 */
import * as KZWEB2 from '../../../../api-v2';
import { PageSectionItem } from '../../../common/pageSections/PageSectionItem';
import { OemContent } from '../../../libs/OemContent';
import { stateContainer } from '../../../stores/container';
import { addWebService } from '../../../stores/container/service';
import { leadToServers } from '../../../utils/leadToServers';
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
  // After these two calls the servers page is the last in the history and the server list is no
  // longer in its menu state.
  showAllServers();
  leadToServers();
}
