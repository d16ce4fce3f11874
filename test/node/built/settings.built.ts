/** Sets a phone up to its user's liking, and carries that through a reset to a phone that is as good as new. */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import type { DemoOptions } from '../../../demo/steering';
import { osdPosition } from '../../../www/scripts/api-v2/head/fonts';
import { findSecrets } from '../../findSecrets';
import { addDemo } from './addDemo';
import { build } from './build';
import { checkAccessibility } from './checkAccessibility';
import type { Device } from './Device';
import { decryptBackup } from './decryptBackup';
import { button, KEEPER, openPage, openSettings, panel, title } from './user';

/**
 * Plays one long scenario through the phone's user interface against a demo recorder. Settings of
 * the application and of one camera are changed, the backups and the log are exported, everything
 * is reset, and the encrypted backup brings it back. The order matters: the encrypted backup is
 * decrypted before the reset and serves as the measure for the one taken after the restore. Trips
 * into the settings go through one helper, which also checks accessibility there.
 */
const NORTH_GATE = 1;
const FRONT_DOOR = 771;
/**
 * The source shows two backslashes, the passphrase has one. With its umlaut and space, it must
 * reach the encryption just as typed, since `decryptBackup` gets the same string.
 */
const PASSPHRASE = 'Löwe \\ 7';
/**
 * Quotes, a backslash, markup and an emoji must come out as plain text: `title` and `panel` look
 * for exactly these characters, so a name that is rendered as markup or escaped twice isn't found.
 */
const NEW_NAME = `Porte "Est" \\ <b>1</b> 🚪`;

/**
 * The row around a settings button. It also holds the value that is set, which tests read to see
 * that a choice has been taken over.
 */
const row = (page: Page, name: string) => page.locator('section > div').filter({ has: button(page, name) });

/** Opens an area of the settings, changes something there, and comes back. */
async function visitSettings<Result>(page: Page, area: string, act: () => Promise<Result>): Promise<Result> {
  await openSettings(page, area);
  await checkAccessibility(page);
  const result = await act();
  await button(page, 'Back').click();
  return result;
}

/**
 * Gives the shared backup as text. Without a passphrase, the dialog's switch and text box are left
 * alone.
 */
async function backUp(device: Device, passphrase = ''): Promise<string> {
  const { page } = device;
  await button(page, 'Backup Configuration').click();
  const dialog = page.getByRole('dialog');
  await checkAccessibility(page);
  if (passphrase) {
    await dialog.getByRole('switch').click();
    await dialog.getByRole('textbox').fill(passphrase);
  }
  await button(page, 'Backup').click();
  // The dialog must be gone before another backup starts, or the next call could find the old one.
  await dialog.waitFor({ state: 'detached' });
  return `${(await device.takeShared()).content}`;
}

test('what a user has set up outlives a reset by its backup, and no secret leaves the phone in the open', async () => {
  const options: DemoOptions = {
    recorders: ['northGate'],
    version: '24.06.1.0',
    longSessionIds: true,
  };
  const { demo, device, page } = await addDemo(build, options, { login: KEEPER, platform: 'iOS' });

  await button(page, 'Menu').click();
  await page.getByRole('button', { name: /^System alerts/ }).click();
  const outdated = page.getByRole('article').filter({ hasText: 'is running version 24.06.1.0' });
  await checkAccessibility(page);
  // Other alerts may have a button of the same name, so it must also lie within this alert.
  await button(page, 'Dismiss').and(outdated.getByRole('button')).click();
  await outdated.waitFor({ state: 'detached' });

  await visitSettings(page, 'APPLICATION', async () => {
    await button(page, 'Log Level').click();
    await page.getByRole('radio', { name: 'Debug' }).click();
    await row(page, 'Log Level').getByText('Debug').waitFor();
  });
  await visitSettings(page, 'CAMERA SETTINGS', async () => {
    await page.getByRole('switch', { name: 'Display Camera List Thumbnails' }).click();
    await button(page, 'Image Quality').click();
    // Home moves a slider to its lowest value, which is 10% here.
    await page.getByRole('slider').press('Home');
    await page.keyboard.press('Escape');
    await row(page, 'Image Quality').getByText('10%').waitFor();
  });

  await openPage(page, 'Live');
  await panel(page, 'Front door').click();
  await button(page, 'Camera Settings').click();
  await title(page, 'Front door').waitFor();
  await checkAccessibility(page);
  await button(page, 'Name').click();
  await page.getByRole('dialog').getByRole('textbox').fill(NEW_NAME);
  await button(page, 'OK').click();
  await title(page, NEW_NAME).waitFor();
  await button(page, 'Display Settings').click();
  await button(page, 'Position').click();
  await page.getByRole('radio', { name: 'Bottom Right' }).click();
  await row(page, 'Position').getByText('Bottom Right').waitFor();
  await checkAccessibility(page);
  // Asks the recorder rather than the page, so the changes must have arrived there.
  expect(demo.getCameraSettings(NORTH_GATE, FRONT_DOOR)).toMatchObject({
    name: NEW_NAME,
    osd: { position: osdPosition.bottomRight },
  });
  await expect.poll(() => demo.isStoring(NORTH_GATE)).toBe(false); // a start before that would show the old name for a minute
  await device.load();
  await panel(page, NEW_NAME).waitFor();

  const [backup, encrypted, log] = await visitSettings(page, 'APPLICATION', async () => {
    // One after the other, since both use the same dialog.
    const backups = [await backUp(device), await backUp(device, PASSPHRASE)] as const;
    await button(page, 'Export Logs').click();
    return [...backups, `${(await device.takeShared()).content}`] as const;
  });
  // The passphrase was made up on the phone, so it is added to what the demo lists.
  const secrets = [...demo.secrets(), PASSPHRASE];
  expect(findSecrets(backup, secrets)).toEqual([]);
  expect(backup).not.toContain(KEEPER.username);
  expect(findSecrets(log, secrets)).toEqual([]);
  expect(log).not.toBe('');
  const complete = readBackup(encrypted);

  // After the reset the page loads again. A plain page in place of the application keeps it from
  // starting and storing something anew, so the storages show what the reset has left.
  await page.route(device.address, (route) =>
    route.fulfill({ contentType: 'text/html', body: '<h1>Reloaded</h1>' }),
  );
  await openSettings(page, 'APPLICATION');
  await button(page, 'Reset All Data').click();
  await checkAccessibility(page);
  await button(page, 'Yes').click();
  await title(page, 'Reloaded').waitFor();
  expect(await device.readStorages()).toEqual([]);
  // The one that was open before the restart ends by itself.
  expect(demo.openLogins()).toEqual({ recorder: 1, service: 0, archive: 0, device: 0 });

  // Otherwise the next load would get the plain page again.
  await page.unroute(device.address);
  await device.load();
  await title(page, 'Get Started').waitFor();
  await device.open(encrypted);
  await page.getByLabel('Passphrase', { exact: true }).fill(PASSPHRASE);
  await button(page, 'Restore').click();
  // Neither an address nor a login is typed after the reset, so both have to come from the backup.
  await panel(page, NEW_NAME).waitFor();
  const again = await visitSettings(page, 'APPLICATION', () => backUp(device, PASSPHRASE));
  // Compares decrypted content, as encrypted texts may differ even if their content is the same.
  expect(readBackup(again)).toEqual(complete);
  expect(device.crashes).toEqual([]);
});

/** Without the on-screen text, of which recorders go on telling while the user does other things. */
function readBackup(encrypted: string): object {
  // `toEqual` ignores keys that are undefined, so the text drops out on both sides.
  const { cameras, ...others } = JSON.parse(decryptBackup(encrypted, PASSPHRASE));
  return { ...others, cameras: { ...cameras, osd: undefined } };
}
