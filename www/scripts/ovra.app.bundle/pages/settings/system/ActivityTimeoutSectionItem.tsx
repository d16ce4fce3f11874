import { PageSection } from '../../../common/pageSections/PageSection';

/** When live video stops that nobody seems to watch. */
export const ActivityTimeoutSectionItem = () => <PageSection header={KZ._('Inactivity Timeout')} />;
