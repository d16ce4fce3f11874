import { PageSection } from '../../../common/pageSections/PageSection';

/** How cameras look, in lists and in panels. */
export const CameraSettingsSection = () => <PageSection header={KZ._('Camera Settings')} />;
