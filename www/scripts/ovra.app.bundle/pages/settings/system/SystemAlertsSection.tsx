import { PageSection } from '../../../common/pageSections/PageSection';

/** Which alerts are shown. */
export const SystemAlertsSection = () => <PageSection header={KZ._('System Alerts')} />;
