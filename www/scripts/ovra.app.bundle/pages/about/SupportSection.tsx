/*
 * Builds a support block from the brand's OemContent: links to documentation and technical help, a
 * contact entry and a telephone number. The contact and telephone items check their own value
 * again, so a brand that fills in just some of them gets no row for the others.
 */
import { PageSection } from '../../common/pageSections/PageSection';
import { PageSectionItem } from '../../common/pageSections/PageSectionItem';
import { PageSectionUrlItem } from '../../common/pageSections/PageSectionUrlItem';
import { openInSystemBrowser } from '../../libs/device/UrlUtils';
import { composeEmail, isValidEmailAddress } from '../../libs/EmailUtils';
import { OemContent } from '../../libs/OemContent';

/** Who helps with the application, as far as the brand has somebody. */
export function SupportSection() {
  const { support, url } = OemContent;
  // Keeps the header from standing over nothing when the brand has none of the four.
  if (!url.docs && !url.support && !support.email && !support.phone) return null;
  return (
    <PageSection header={KZ.N_('Support')}>
      <PageSectionUrlItem name={KZ.N_('Documentation')} url={url.docs}>
        {KZ._('Reference material for the use of this product.')}
      </PageSectionUrlItem>
      <PageSectionUrlItem name={KZ.N_('Technical Support')} url={url.support}>
        {KZ._('Receive additional help from a technical support specialist.')}
      </PageSectionUrlItem>
      <ContactSupportSectionItem />
      <TelephoneSupportSectionItem />
    </PageSection>
  );
}

/** The brand names an address for e-mails, or that of a page with a form. */
function ContactSupportSectionItem() {
  const { email } = OemContent.support;
  if (!email) return null;
  // One setting holds either kind of address, so this result decides both the tap and the text: an
  // e-mail address is shown as it is, anything else opens in the browser behind a general label.
  const isEmail = isValidEmailAddress(email);
  return (
    <PageSectionItem
      name={KZ.N_('Contact Support')}
      onTap={() => (isEmail ? composeEmail(email) : openInSystemBrowser(email))}
    >
      {isEmail ? email : KZ._('Contact technical support.')}
    </PageSectionItem>
  );
}

function TelephoneSupportSectionItem() {
  const { phone, phoneUri } = OemContent.support;
  if (!phone) return null;
  return (
    <PageSectionUrlItem name={KZ.N_('Telephone Support')} url={phoneUri}>
      {phone}
    </PageSectionUrlItem>
  );
}
