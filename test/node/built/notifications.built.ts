/** Has a phone notified of a link and of a rule, and opens the closed application by each notification. */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startNumberedDemo } from '../witness';
import { addDemo } from './addDemo';
import { build } from './build';
import { checkAccessibility } from './checkAccessibility';
import { Device } from './Device';
import { listenFor, subscribe } from './notified';
import { button, enterAddress, openSettings, panel, title } from './user';

const DEPOT = 2;
/**
 * A link that the profile "Night Watch" brings with it: whoever subscribes to that profile has to
 * have it among the links.
 */
const SIREN = 'c86e1a35-f20d-4b79-a4c8-5e9b0d7f3162';
const PERSON_IN_THE_YARD = 1;

/** Milliseconds. */
const PATIENCE = { timeout: 30_000 };

test('a phone whose application is closed opens the very event of which it is notified', async () => {
  const { demo, device, page } = await addDemo(build, { recorders: ['depot'] });
  // Otherwise events of the demo's own could add notifications, and exactly two are expected
  // below.
  demo.setNaturalEvents(false);
  const received = listenFor(demo, device);
  const close = () => page.goto(`${device.address}error.html`); // a page without the application

  await subscribe(page, 'Event Monitoring', 'Night Watch');
  await subscribe(page, 'Analytics', 'Person in the yard');
  // The web service has to know both subscriptions before the application is closed and anything
  // is triggered. Further links are allowed, but no further rule.
  await vi.waitFor(() => {
    expect(demo.pushClients()).toMatchObject([
      { links: expect.arrayContaining([SIREN]), rules: [{ id: PERSON_IN_THE_YARD }] },
    ]);
  }, 20_000);

  await close();
  demo.triggerLink(DEPOT, SIREN);
  await demo.triggerRule(DEPOT, PERSON_IN_THE_YARD);
  await vi.waitFor(() => expect(received).toHaveLength(2), 20_000);

  // The link was triggered first, so its notification is the first one. The empty defaults only
  // satisfy the types, as the length has been checked.
  const [ofLink = {}, ofRule = {}] = received;
  await device.load();
  await device.tapNotification(ofLink);
  await page.getByRole('status').filter({ hasText: 'Siren' }).waitFor({ state: 'attached' });
  await panel(page, 'Container Yard').waitFor();
  await checkAccessibility(page);

  // Closed once more, so that the second notification also meets an application that starts anew,
  // not the page that the first one has opened.
  await close();
  await device.load();
  await device.tapNotification(ofRule);
  await title(page, 'Person in the yard').waitFor();
  await button(page, 'Show Whole Picture').click();
  await checkAccessibility(page);
  expect(device.crashes).toEqual([]);
});

test('a phone that is set up from another one is notified beside it, and is a display of its own', async () => {
  const { demo, device, page } = await addDemo(build, { recorders: ['depot'] });
  await subscribe(page, 'Event Monitoring', 'Night Watch');
  await openSettings(page, 'VIDEO PUSH');
  await page.getByRole('switch', { name: 'Receive Display' }).click();
  await page.getByLabel('Display Name', { exact: true }).fill('Wall');
  await button(page, 'OK').click();
  const listKnown = () => ({
    notified: demo.pushClients().map(({ token, links }) => links.includes(SIREN) && token),
    displays: demo.displays().flatMap(({ names }) => Object.values(names)),
  });
  await expect.poll(listKnown, PATIENCE).toEqual({ notified: [device.pushToken], displays: ['Wall'] });

  const copy = await Device.start(build, { copyOf: device });
  onTestFinished(() => copy.page.close());
  // The copy has a token of its own and comes second. The name stands there twice, because the
  // copy adds a display instead of taking over that of the first phone.
  const both = { notified: [device.pushToken, copy.pushToken], displays: ['Wall', 'Wall'] };
  await expect.poll(listKnown, PATIENCE).toEqual(both);
  const readMark = () => copy.page.evaluate('localStorage.installation');
  const mark = await readMark();
  await copy.page.evaluate("sessionStorage.removeItem('fakePhoneCache')"); // as phones do that are short of room
  await copy.load();
  // A new mark shows that the copy has set itself up again. The next check then needs the same two
  // phones and two displays as before: nothing may be lost, and no third entry may be left behind.
  await expect.poll(readMark, PATIENCE).not.toBe(mark);
  await expect.poll(listKnown, PATIENCE).toEqual(both);
  expect([...device.crashes, ...copy.crashes]).toEqual([]);
});

test('of two sites that were set up alike, the user says which one has sent a notification', async () => {
  const { demo, device, page } = await addDemo(build, { recorders: ['depot'] });
  const other = await startNumberedDemo({ recorders: ['depot'] });
  onTestFinished(() => other.stop());
  await button(page, 'Add Server').click();
  await enterAddress(page, new URL(other.url).host);
  await button(page, 'LOGIN').click();
  await title(page, 'Servers').waitFor();
  await openSettings(page, 'PUSH NOTIFICATIONS');
  await button(page, 'Analytics').click();
  // Both sites offer a rule of this name, so there are two such buttons, and each is ticked.
  for (const index of [0, 1]) await button(page, 'Person in the yard').nth(index).click();
  await button(page, 'Apply').click();
  // Gives `undefined` for a site as long as no phone is registered there, so the poll simply goes
  // on.
  const countSubscriptions = () => [demo, other].map((each) => each.pushClients()[0]?.rules.length);
  await expect.poll(countSubscriptions, PATIENCE).toEqual([1, 1]);

  const received = listenFor(other, device);
  // Triggers anew on each try, because `listenFor` returns before its connection is open and a
  // first notification could come too early. Several may arrive, and the first one is used.
  await vi.waitFor(async () => {
    await other.triggerRule(DEPOT, PERSON_IN_THE_YARD);
    expect(received).not.toEqual([]);
  }, PATIENCE);
  await device.tapNotification(received[0] ?? {});
  await page.getByRole('dialog', { name: 'Which web service has sent this notification?' }).waitFor();
  await checkAccessibility(page);
  // The host includes the port, which tells the two demos apart even on the same machine.
  await page.getByRole('button', { name: new URL(other.url).host }).click();
  await title(page, 'Person in the yard').waitFor();
  expect(device.crashes).toEqual([]);
});
