/** Examines what the newcomer's journey doesn't pass, or passes too quickly. */
import { afterAll, expect, onTestFinished, test } from 'vitest';
import { build } from './build';
import { checkAccessibility } from './checkAccessibility';
import { Device } from './Device';
import { adding } from './journeys';
import { Site } from './Site';
import { button, enterAddress, logIn, OPERATOR } from './user';
import { walk } from './walk';

/**
 * One site serves the tests of this file, started before them and stopped after the last. The
 * devices are new in each test, but the site is not: what one test changes there, the next one
 * meets.
 */
const site = await Site.start({ recorder: OPERATOR });
afterAll(() => site.demo.stop());

async function startDevice(): Promise<Device> {
  const device = await Device.start(build);
  // Registered before the first load, so that the page is closed even when that load fails.
  onTestFinished(() => device.page.close());
  await device.loadAfresh();
  return device;
}

test('a refused log-in and the question of a backup are accessible', async () => {
  const device = await startDevice();
  await enterAddress(device.page, site.address);
  await logIn(device.page, { ...OPERATOR, password: 'wrong' });
  // The refusal comes only with the answer of the web service. Without this wait the check could
  // look at the form as it was before.
  await device.page.locator('[aria-invalid]').first().waitFor();
  await checkAccessibility(device.page);

  await device.open(site.toBackup());
  await button(device.page, 'Restore').waitFor();
  await checkAccessibility(device.page);
});

test('the splash screen is accessible, and calls a web service what it has called itself', async () => {
  const device = await startDevice();
  await walk(device, adding(device, site));
  await device.beginJourney();
  // Set before the load that sends this request; set later, it could miss it.
  device.hold('GET /serverlist.web 2', () => {}); // the first one tells who the web service is
  await device.load();
  await device.page.getByText('Harbour Logistics - Retrieving Servers').waitFor();
  await checkAccessibility(device.page);
});

test.each(['error.html?error=No%20disk', 'compatibilityError.html?err=1'])(
  '%s is accessible',
  async (path) => {
    const page = await build.browser.newPage();
    await page.goto(build.address + path);
    await page.getByRole('heading').waitFor();
    await checkAccessibility(page);
  },
);

test('a finding fails the check', async () => {
  const page = await build.browser.newPage();
  // A button without text or label breaks the rule that the message names. If this passed, the
  // successes above would prove nothing.
  await page.setContent('<button></button>');
  await expect(checkAccessibility(page)).rejects.toThrow('button-name');
});
