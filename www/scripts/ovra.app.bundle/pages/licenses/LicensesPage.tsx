import { Page } from '../../common/components/page/Page';
import { LICENSES_LIST_ID, LicensesList } from './LicensesList';
import { LicensesToolbar } from './LicensesToolbar';

/** The libraries of others that the application ships. */
export const LicensesPage = () => (
  <Page pageName="licenses" header={<LicensesToolbar id={LICENSES_LIST_ID} />}>
    <LicensesList />
  </Page>
);
