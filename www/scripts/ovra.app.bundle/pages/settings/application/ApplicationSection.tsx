import { PageSection } from '../../../common/pageSections/PageSection';
import { BackupSectionItem } from './BackupSectionItem';
import { LogExportSectionItem } from './LogExportSectionItem';
import { LogLevelSectionItem } from './LogLevelSectionItem';
import { ResetAllDataSectionItem } from './ResetAllDataSectionItem';
import { UsageStatistics } from './UsageStatistics';

/** What concerns the application itself. */
export const ApplicationSection = () => (
  <PageSection header={KZ._('Application')}>
    <LogLevelSectionItem />
    <LogExportSectionItem />
    <BackupSectionItem />
    <UsageStatistics />
    <ResetAllDataSectionItem />
  </PageSection>
);
