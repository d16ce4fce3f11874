/** Takes the built browser client, as a web service serves it, through an operator's first day. */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import {
  connect,
  dialog,
  logIn,
  openAfresh,
  PATIENCE,
  panel,
  row,
  seeConnected,
  serveClient,
  system,
} from './browserClient';
import { checkAccessibility } from './checkAccessibility';
import { button, OPERATOR } from './user';

const WINDOWS = [
  { width: 1440, height: 900 },
  { width: 1920, height: 1080 },
  { width: 1024, height: 768 },
];

const loginDialog = (page: Page) => dialog(page, 'Log in to North Gate');

/** Waits for the cameras that the journey has put into panels, for those that have filled the others, and for pictures. */
async function seeCameras(page: Page): Promise<void> {
  await panel(page, 1, 'Front door').waitFor();
  await panel(page, 2, 'Container Yard').waitFor();
  await panel(page, 3, 'Loading Dock, small').waitFor();
  await panel(page, 4, 'Aisle 3').waitFor();
  // The look-ahead passes over a rate of nought: 0.00 fps does not match, 12.50 fps does. So the
  // wait ends once pictures come.
  await page.getByText(/^(?!0\.00 )[\d.]+ fps$/).waitFor();
}

async function connectSystems(page: Page): Promise<void> {
  await system(page, 'North Gate').waitFor();
  await checkAccessibility(page);
  await connect(page, 'Harbour Depot');
  await seeConnected(page, 'Harbour Depot');

  await connect(page, 'North Gate');
  await loginDialog(page).waitFor();
  await checkAccessibility(page);
  await logIn(loginDialog(page), { ...OPERATOR, password: 'wrong' });
  // The dialog stays open after a refusal, so the second try is typed into the same one without
  // connecting again.
  await loginDialog(page).getByRole('alert').waitFor();
  await checkAccessibility(page);
  await logIn(loginDialog(page), OPERATOR);
  await seeConnected(page, 'North Gate');
}

async function fillPanels(page: Page): Promise<void> {
  await button(page, 'Live').click();
  await button(page, '4 panels').click();
  // One camera of each system, so both have to be connected before. Panels 3 and 4 are left for
  // the client to fill.
  await row(page, 'Front door').dragTo(panel(page, 1));
  await row(page, 'Container Yard').dragTo(panel(page, 2));
  await seeCameras(page);
  await checkAccessibility(page);
}

/** What is left of an address that was copied in two halves leads to the last live screen, as no address does. */
async function openHalfOf(page: Page, address: string): Promise<void> {
  const { hash } = new URL(address);
  // Of a hash of 40 characters, counted with its #, the first 20 remain. As JSON it is a quoted
  // literal that can stand in the script below.
  const half = JSON.stringify(hash.slice(0, hash.length / 2));
  // A new hash alone loads nothing, so the load is the client's own answer to it. The wait has to
  // begin before the change, or the event could be missed.
  await Promise.all([page.waitForEvent('load'), page.evaluate(`location.hash = ${half}`)]);
  await seeCameras(page);
  await button(page, 'Configuration').click();
  await system(page, 'North Gate').waitFor();
}

async function readNotices(page: Page): Promise<void> {
  await page.locator('#Logo').click();
  await dialog(page, 'About').waitFor();
  await checkAccessibility(page);
  await button(page, 'Open-source notices').click();
  await dialog(page, 'Open-source notices').getByText('lit-html').first().waitFor();
  await checkAccessibility(page);
  // The notices lie over the About dialog: the first Escape closes them, the second the dialog
  // beneath.
  await page.keyboard.press('Escape');
  await page.keyboard.press('Escape');
  await dialog(page, 'About').waitFor({ state: 'detached' });
}

test.each(WINDOWS)(
  'an operator connects systems, fills a screen, finds it again and leaves nothing behind, in $width × $height',
  async (viewport) => {
    const { demo, address } = await serveClient({ recorders: ['depot', 'northGate'] });
    const page = await openAfresh(address, { viewport });
    await connectSystems(page);
    await fillPanels(page);
    await page.reload();
    await seeCameras(page);

    // The address carries the screen, so opening it elsewhere has to give the same panels.
    const copied = page.url();
    const elsewhere = await openAfresh(copied, { viewport });
    await logIn(loginDialog(elsewhere), OPERATOR); // what was typed in one browser lets in no other
    await seeCameras(elsewhere);
    // Once the cameras are back, the address has to be the copied one again, whatever the client
    // did to it meanwhile.
    await elsewhere.waitForURL(copied);
    await openHalfOf(elsewhere, copied);
    await readNotices(elsewhere);

    // Shows that there are log-ins to end; without this the zeros below would prove nothing.
    expect(demo.openLogins().recorder).toBeGreaterThan(0);
    for (const left of [page, elsewhere]) await left.goto('about:blank');
    await expect.poll(() => demo.openLogins(), PATIENCE).toMatchObject({ recorder: 0, service: 0 });
  },
);
