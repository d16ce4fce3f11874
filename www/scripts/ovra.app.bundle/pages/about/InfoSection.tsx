import { PageSection } from '../../common/pageSections/PageSection';
import { PageSectionItem } from '../../common/pageSections/PageSectionItem';
import { PageSectionPageLinkItem } from '../../common/pageSections/PageSectionPageLinkItem';
import { PageSectionUrlItem } from '../../common/pageSections/PageSectionUrlItem';
import { OemContent } from '../../libs/OemContent';
import { PageTypes } from '../../libs/PageTypes';
import { formatString } from '../../libs/UiUtils';

/** What the application is, who makes it, and of what. */
export const InfoSection = () => (
  <PageSection header={KZ.N_('Information')}>
    <PageSectionItem name={KZ.N_('Version')}>{OemContent.version}</PageSectionItem>
    <PageSectionUrlItem
      name={formatString(KZ._('About {0}'), [OemContent.productName])}
      url={OemContent.url.about}
    >
      {KZ._('More information about this product.')}
    </PageSectionUrlItem>
    <PageSectionUrlItem name={KZ.N_('Privacy Policy')} url={OemContent.url.privacyPolicy}>
      {KZ._('Learn more about your privacy.')}
    </PageSectionUrlItem>
    <PageSectionPageLinkItem name={KZ.N_('Open Source Software')} page={PageTypes.licenses}>
      {KZ._('View third-party software licenses.')}
    </PageSectionPageLinkItem>
    <CopyrightItem />
  </PageSection>
);

function CopyrightItem() {
  const company = OemContent.company.replace(/\.$/, ''); // the notice has a full stop there, also after "Ltd."
  if (!company) return null;
  return <PageSectionItem name={formatString(KZ._('© {0}. All rights reserved.'), [company])} disabled />;
}
