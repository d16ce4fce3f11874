/** Hears a site and talks to it, calls up its views, its tours and its groups, and keeps a view of one's own. */
import type { Page } from 'playwright';
import { expect, test, vi } from 'vitest';
import type { DemoService } from '../../../demo/DemoService';
import { audioIds } from '../../../demo/site/depot/audioAndTriggers';
import { readSoundTap, takeSound } from '../listen';
import { addDemo } from './addDemo';
import { build } from './build';
import { checkAccessibility } from './checkAccessibility';
import { withFinger } from './finger';
import { button, openPage, panel, title } from './user';

/**
 * Leads a phone through one site and checks by its sound, its panels and what the demo receives
 * that each page does its work. A tap in the page records the sound that is played, and `hear`
 * polls it for sound or silence. In the other direction, the demo collects the pieces of speech
 * that reach it. The tap must be in place before the page loads, and the view made at the end has
 * to outlive another load.
 */
const PATIENCE = { timeout: 30_000, interval: 100 };
/**
 * Looks again every 100 ms until the result is truthy, and fails after 30 seconds.
 */
const until = (look: () => unknown) => vi.waitUntil(look, PATIENCE);

const VIEW = 'Yard & "Gate" 🚪';

const row = (page: Page, name: string) =>
  page.getByRole('listitem').filter({ has: page.getByText(name, { exact: true }) });

/**
 * Taps the text itself, since a row can have buttons of its own, as that of a group has.
 */
const tapRow = (page: Page, name: string) => row(page, name).getByText(name, { exact: true }).click();

/** Waits until something is heard, or until it has become silent. */
const hear = (page: Page, what: 'sound' | 'silence') =>
  until(async () => {
    // No samples count as neither: `every` is true for an empty list, so the length is checked as
    // well. [0, 0] is silence, [0, 0.2] is sound, and [] means waiting on.
    const { samples = [] } = (await takeSound(page)) ?? {};
    const isSilent = samples.every((sample) => sample === 0);
    return samples.length > 0 && isSilent === (what === 'silence');
  });

/** Holds the button with a finger that doesn't stay on it, and would scroll the page anywhere else. */
async function talkWhileSliding(page: Page, demo: DemoService): Promise<void> {
  const { x = 0, y = 0 } = (await page.getByText('Talk', { exact: true }).boundingBox()) ?? {};
  await withFinger(page, async (touch) => {
    await touch('touchStart', { x, y });
    // Ten moves of 20 pixels, which end 200 pixels above the start.
    for (let way = 20; way <= 200; way += 20) await touch('touchMove', { x, y: y - way });
    // The finger stays down until at least four pieces have arrived, so talking must go on in
    // spite of the slide.
    await until(() => demo.talkBack().length > 3);
    await touch('touchEnd');
  });
}

test('a site is heard, talked to and called up by its views, tours and groups, and a view of one’s own stays', async () => {
  const { demo, device, page } = await addDemo(build, { recorders: ['depot'] });
  // Such a script runs in pages that load afterwards, hence the load that follows.
  await page.addInitScript(await readSoundTap());
  await device.load();
  await title(page, 'Live').waitFor();

  await openPage(page, 'Views');
  await checkAccessibility(page);
  await tapRow(page, 'Outside');
  await tapRow(page, 'Gates and Yard');
  await title(page, 'Live').waitFor();
  await panel(page, 'Car Park West').waitFor();
  await hear(page, 'sound');

  await openPage(page, 'Audio Devices');
  await checkAccessibility(page);
  // Leaving the live page must end its sound.
  await hear(page, 'silence');
  await tapRow(page, 'Reception Intercom');
  await title(page, 'Reception Intercom').waitFor();
  await checkAccessibility(page);
  await talkWhileSliding(page, demo);
  // As sets, many pieces shrink to their devices: at least one piece has come, and none was for
  // another device.
  expect(new Set(demo.talkBack().map((piece) => piece.device))).toEqual(new Set([audioIds.reception]));

  await tapRow(page, 'Search audio');
  await page.getByText('5 minutes', { exact: true }).click();
  await button(page, 'Pause').waitFor();
  await checkAccessibility(page);
  await hear(page, 'sound');
  await button(page, 'Forward ten seconds').click();
  await hear(page, 'sound');
  await button(page, 'Pause').click();
  await hear(page, 'silence');

  await openPage(page, 'Tours');
  await checkAccessibility(page);
  await tapRow(page, 'Deliveries and Hall');
  await panel(page, 'Loading Dock').waitFor();
  await button(page, 'Deliveries').click();
  await button(page, 'Next').click();
  await panel(page, 'Packing Hall').waitFor();
  await checkAccessibility(page);

  await openPage(page, 'Groups');
  await checkAccessibility(page);
  await row(page, 'Office').getByRole('button', { name: 'View in Live' }).click();
  await panel(page, 'Office Corridor').waitFor();
  // The panel of the tour must go, too. The name is matched from its start, so "Packing Hall"
  // wouldn't count as "Hall".
  await panel(page, 'Hall').waitFor({ state: 'detached' });

  await openPage(page, 'Views');
  await button(page, 'Add View').click();
  await title(page, 'Add View').waitFor();
  await page.getByRole('textbox').fill(VIEW);
  await tapRow(page, 'Camera List');
  await checkAccessibility(page);
  // The first of these buttons leads to the cameras, while the last "Edit" further down leads to
  // the audio devices.
  await button(page, 'Add').first().click();
  await title(page, 'Select Camera').waitFor();
  await checkAccessibility(page);
  await tapRow(page, 'Workshop');
  await title(page, 'Add View').waitFor();
  await button(page, 'Edit').last().click();
  await title(page, 'Select Audio Device').waitFor();
  await checkAccessibility(page);
  await tapRow(page, 'Yard Microphone');
  await button(page, 'Save View').click();
  await title(page, 'Live').waitFor();

  // A fresh load shows that the view has been stored, and isn't just remembered by the open page.
  await device.load();
  await title(page, 'Live').waitFor();
  await openPage(page, 'Views');
  await tapRow(page, VIEW);
  await panel(page, 'Workshop').waitFor();
  // The view must bring back its microphone along with its camera.
  await hear(page, 'sound');
  expect(device.crashes).toEqual([]);
});
