import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { render } from '../../../../../test/browser/render';
import { OemContent } from '../../libs/OemContent';
import { AboutSettingsPage } from './AboutSettingsPage';

/** Shows the page of a brand that differs from the usual one in this. */
function openPage({ url, support, ...texts }: Partial<typeof OemContent> = {}) {
  const { url: usualUrl, support: usualSupport, company } = OemContent;
  onTestFinished(() => void Object.assign(OemContent, { url: usualUrl, support: usualSupport, company }));
  Object.assign(OemContent, texts, {
    url: { ...usualUrl, ...url },
    support: { ...usualSupport, ...support },
  });
  const phone = startFakePhone();
  render(<AboutSettingsPage />).container.style.cssText = 'position: fixed; inset: 0';
  return phone;
}

const row = (name: string) => page.getByRole('button', { name, exact: true });
const getTexts = () =>
  [...document.querySelectorAll('h2, section > div')].map(({ textContent }) => textContent);
const noSupport = { email: '', phone: '', phoneUri: '' };

test('every channel of the brand leads where it says', async () => {
  const phone = openPage();
  for (const name of ['Documentation', 'Technical Support', 'Contact Support', 'Telephone Support'])
    await row(name).click();
  for (const name of [`About ${OemContent.productName}`, 'Privacy Policy']) await row(name).click();
  const { url, support } = OemContent;
  expect(phone.openedAddresses).toEqual([
    url.docs,
    url.support,
    support.email,
    support.phoneUri,
    url.about,
    url.privacyPolicy,
  ]);
});

test('an e-mail address gets a new message, and a number without an address takes no taps', async () => {
  const phone = openPage({ support: { email: 'help@brinmoor.example', phone: '110', phoneUri: '' } });
  await expect.element(page.getByText('help@brinmoor.example')).toBeVisible();
  await row('Contact Support').click();
  expect(phone.emails).toEqual([{ recipient: 'help@brinmoor.example', subject: '', body: '' }]);
  await expect.element(row('Telephone Support')).toBeDisabled();
});

test('what a brand does not have is left out', () => {
  const url = { ...OemContent.url, docs: '', support: '' };
  openPage({ url, support: noSupport, company: '' });
  expect(getTexts()).toEqual([
    'Information',
    `Version${OemContent.version}`,
    `About ${OemContent.productName}More information about this product.`,
    'Privacy PolicyLearn more about your privacy.',
    'Open Source SoftwareView third-party software licenses.',
  ]);
});

test('one channel is enough for the section, whose links without an address are disabled', async () => {
  openPage({ url: { ...OemContent.url, docs: '', support: '' }, support: { ...noSupport, phone: '110' } });
  expect(getTexts().slice(0, 5)).toEqual([
    'Support',
    expect.stringContaining('Documentation'),
    expect.stringContaining('Technical Support'),
    'Telephone Support110',
    'Information',
  ]);
  await expect.element(row('Documentation')).toBeDisabled();
  await expect.element(page.getByText('© Brinmoor Ltd. All rights reserved.')).toBeVisible();
});
