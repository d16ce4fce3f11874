/*
 * Tests the backup and the export of the log up to what reaches the fake phone's share function.
 * The backup cases stop the encryption halfway with `holdEncryption` to see what a second tap, a
 * changed passphrase or leaving the dialog does meanwhile. Failures are read from the message in
 * the store, which is there even when the page is not.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { addService } from '../../../../../../test/browser/addService';
import { startFakePhone } from '../../../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../../../test/browser/forgetRun';
import { render } from '../../../../../../test/browser/render';
import { ServiceVersion } from '../../../../api-v2';
import ServiceActions from '../../../actions/ServiceActions';
import { credentials } from '../../../libs/device/credentials';
import { Logger } from '../../../libs/Logger';
import { OemContent } from '../../../libs/OemContent';
import ApplicationStore from '../../../stores/ApplicationStore';
import { decryptExportData } from '../../../utils/backup/ExportUtils';
import { ApplicationSection } from './ApplicationSection';

afterEach(forgetRun);

const button = (name: string) => page.getByRole('button', { name, exact: true });
const credentialsSwitch = page.getByRole('switch', { name: 'Include credentials:' });
/**
 * Matches the start only, because the label goes on with "(Optional)" as long as credentials are
 * left out.
 */
const passphrase = page.getByLabelText(/^Passphrase/);

/**
 * The phone is started before the section renders, and handed back so that a test can look at what
 * was shared.
 */
async function openBackup() {
  const phone = startFakePhone();
  const rendered = render(<ApplicationSection />);
  await button('Backup Configuration').click();
  return { phone, ...rendered };
}

/** Lets a step of the encryption wait for the returned function. */
function holdEncryption() {
  // Taken before the spy replaces it, or the mock would call itself. It is bound because `digest`
  // needs its own object as `this`.
  const digest = crypto.subtle.digest.bind(crypto.subtle);
  let proceed = () => {};
  // Holds the first call only; later ones go straight to the real function.
  vi.spyOn(crypto.subtle, 'digest').mockImplementationOnce(async (...given) => {
    await new Promise<void>((resolve) => {
      proceed = resolve;
    });
    return digest(...given);
  });
  // Looks up `proceed` when called, since it is set only once the encryption has started. Called
  // earlier, it would do nothing.
  return () => proceed();
}

test('a backup with passwords is encrypted with what stood in the field at the tap, and shared once', async () => {
  const { phone } = await openBackup();
  await credentialsSwitch.click();
  // With credentials the passphrase is no longer optional, so an empty one blocks the backup.
  await expect.element(button('Backup')).toBeDisabled();
  await userEvent.fill(passphrase, 'sesame');
  const proceed = holdEncryption();
  await button('Backup').click();
  // The encryption is still held here, so both this change and the second tap fall into a running
  // backup.
  await userEvent.fill(passphrase, 'changed');
  // `force` makes the browser test click without first waiting for the button to be enabled.
  await button('Backup').click({ force: true });
  proceed();

  await expect.element(button('Cancel')).not.toBeInTheDocument();
  await expect.poll(() => phone.shared).toHaveLength(1);
  // The default lets the checks below fail with a clear message if nothing was shared.
  const [{ subject, message, contents } = { contents: [] }] = phone.shared;
  expect(subject).toMatch(/^Brinmoor_Mobile-config-export-[\d-]+-[AP]M\.vura$/);
  expect(message).toMatch(
    /^The following backup was created from Brinmoor Mobile at .*\.\r\nOpening this file/,
  );
  const file = await contents[0]?.text();
  // Decrypting with "sesame" works only if the later "changed" had no effect.
  expect(JSON.parse(await decryptExportData(file ?? '', 'sesame'))).toHaveProperty('clientVersion');
});

test('a passphrase, without which nobody opens the backup, can be looked at and corrected', async () => {
  await openBackup();
  await userEvent.fill(passphrase, 'sesane');
  await button('Show password').click();
  await expect.element(passphrase).toHaveAttribute('type', 'text');
  // Neither the switch nor the focus may empty the field or alter what was typed.
  await credentialsSwitch.click();
  await passphrase.click();
  await expect.element(passphrase).toHaveValue('sesane');
});

test.each([
  { what: '"Cancel"', leave: () => button('Cancel').click() },
  { what: 'Escape', leave: () => userEvent.keyboard('{Escape}') },
])('$what drops a backup that is under way, with what was entered', async ({ leave }) => {
  const { phone } = await openBackup();
  await credentialsSwitch.click();
  await userEvent.fill(passphrase, 'sesame');
  const proceed = holdEncryption();
  await button('Backup').click();
  // Puts the focus into the field, so that Escape is pressed inside the dialog.
  await passphrase.click();
  await leave();

  await button('Backup Configuration').click();
  // The label says "(Optional)" again, which fits the switch being off.
  await expect.element(page.getByLabelText('Passphrase (Optional):')).toHaveValue('');
  await expect.element(credentialsSwitch).not.toBeChecked();
  await button('Backup').click();
  // Lets the dropped backup go on, which must now share nothing.
  proceed();
  await expect.element(button('Backup')).not.toBeInTheDocument();
  await expect.poll(() => phone.shared).toHaveLength(1);
  // The text is readable without a passphrase, so the one shared file is the second backup and not
  // the encrypted first.
  expect(await phone.shared[0]?.contents[0]?.text()).toContain('clientVersion');
});

test('no backup has empty passwords because the vault is locked', async () => {
  const { phone } = await openBackup();
  credentials.state = 'waiting';
  await credentialsSwitch.click();
  await userEvent.fill(passphrase, 'sesame');
  await button('Backup').click();
  await expect.element(page.getByText('The saved passwords cannot be read right now.')).toBeVisible();
  // The vault opens while the error is still shown. OK only closes it and does not take the backup
  // up again, so nothing is shared.
  credentials.state = 'open';
  await button('OK').click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  expect(phone.shared).toEqual([]);
});

test('a backup that cannot be shared is told of, also when the page was left', async () => {
  const { phone, unmount } = await openBackup();
  let fail: ((reason: Error) => void) | undefined;
  // Sharing stays undecided until the test calls `fail`, so the page can be left in between.
  phone.onShare = () => new Promise((_, reject) => (fail = reject));
  await button('Backup').click();
  // `fail` is set only when sharing has begun; before that the rejection would go nowhere.
  await expect.poll(() => fail).toBeDefined();
  unmount();
  fail?.(new Error('No room'));
  const text = 'An error occurred while backing up the data.  Please try again.';
  await expect.poll(() => ApplicationStore.getActiveSnackbar()?.message).toBe(text);
  // The file made for sharing is removed even though the sharing failed.
  expect(phone.files.size).toBe(0);
});

test('the log is shared under a name without blanks, and a failure is told of', async () => {
  const phone = startFakePhone();
  ServiceActions.setVersion(
    addService('http://gate.example', { name: 'Gate' }),
    new ServiceVersion(24, 9, 1, 0),
    new ServiceVersion(),
  );
  render(<ApplicationSection />);
  Logger.info('a line of the log');
  await button('Export Logs').click();
  await expect.poll(() => phone.shared).toHaveLength(1);
  expect(phone.shared[0]?.subject).toMatch(/^log-[\d-]+-[AP]M\.txt$/);
  const text = await phone.shared[0]?.contents[0]?.text();
  expect(text).toContain('a line of the log');
  // Split into lines, so that each expected text has to be a whole line and not part of one.
  expect(text?.split('\n')).toEqual(
    expect.arrayContaining([
      `Brinmoor Mobile ${OemContent.version}`,
      'Web service: Gate, 24.09.1.0, address: unknown',
    ]),
  );

  phone.onShare = () => Promise.reject(new Error('No room'));
  // The first sharing has to be over before the second tap, or that tap could fall into it.
  await expect.poll(ApplicationStore.isSharing).toBe(false);
  await button('Export Logs').click();
  await expect
    .poll(() => ApplicationStore.getActiveSnackbar()?.message)
    .toBe('The log could not be exported.');
});
