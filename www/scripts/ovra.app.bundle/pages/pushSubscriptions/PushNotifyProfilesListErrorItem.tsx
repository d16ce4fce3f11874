import EventMonitoringActions from '../../actions/EventMonitoringActions';
import { NoItems } from '../../common/list/NoItems';

/** Stands in place of rows. */
export const PushNotifyProfilesListErrorItem = ({ total }: { total: number }) => (
  <NoItems
    call={EventMonitoringActions.fetchProfiles}
    total={total}
    header={KZ.N_('No available event monitor profiles')}
    body={KZ.N_('There are no profiles available for the current selection.')}
  />
);
