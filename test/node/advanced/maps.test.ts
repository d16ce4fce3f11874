/*
 * Drives the maps of the client in a real browser: a soft trigger is switched from its pin, a
 * camera is opened from one, and a part of the map is enlarged. Each test starts with openMap,
 * which brings the only panel to a map and hands back the page along with the demo web service.
 * The tests read the pins that onMap finds for what the user would see, and the requests recorded
 * by the service for what was sent. Both change in their own time, so such checks poll.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { checkAccessibility } from '../built/checkAccessibility';
import { openClient } from './openClient';
import { listIds, publish } from './systems';

/**
 * The name is matched as a substring, so "Yard Lights" still finds the pin once it is called "Yard
 * Lights, Soft Trigger, Alarm".
 */
const onMap = (page: Page, name: string) => page.locator('.mapItem').and(page.getByRole('button', { name }));

/** Live video with one map in the only panel. */
async function openMap(name: string) {
  const { page, demo } = await openClient({ recorders: ['depot'] });
  const { 'Harbour Depot': id } = await listIds(page);
  await publish(page, 'loadServer', id);
  await page.getByRole('button', { name: 'Live', exact: true }).click();
  await page.getByRole('button', { name: 'Maps', exact: true }).click();
  await page.locator('#MapPanel').getByText(name, { exact: true }).dblclick();
  return { page, demo };
}

test('a soft trigger that is switched on from a map is held until the page is left', async () => {
  const { page, demo } = await openMap('Yard');
  const lights = onMap(page, 'Yard Lights');
  await lights.getByText('Yard Lights').waitFor();
  await lights.click();
  // The new name has to be waited for, because the attribute below is read just once, without
  // polling.
  await onMap(page, 'Yard Lights, Soft Trigger, Alarm').waitFor();
  expect(await lights.getAttribute('aria-pressed')).toBe('true');
  await page.getByRole('button', { name: 'Soft Triggers', exact: true }).click();
  await expect.poll(() => page.getByRole('checkbox', { name: 'Yard Lights' }).isChecked()).toBe(true);
  await checkAccessibility(page);

  // Leaving destroys the document, but the service lives on in the test process, so its record of
  // requests can still be read.
  await page.goto('about:blank');
  const states = () =>
    demo
      .requests(urls.trigger)
      .filter(({ method }) => method === 'POST')
      .map(({ form }) => Object.fromEntries(form).state);
  await expect.poll(states).toContain('off'); // an "on" that was given up may still arrive after it
});

test('a camera is opened from a map, and the way back leads to the same part of it', async () => {
  const { page } = await openMap('Yard');
  const dock = onMap(page, 'Loading Dock');
  await dock.waitFor();
  const whole = await dock.boundingBox();
  const panel = page.getByRole('group', { name: /^Panel 1/ });
  await panel.focus();
  await page.keyboard.press('Control+z');
  const { x = 0, y = 0, width = 0, height = 0 } = (await panel.boundingBox()) ?? {};
  await page.mouse.move(x + width / 2, y + height / 2 + 30);
  await page.mouse.wheel(0, -100);
  // The zoomed place is read only after the pin has left its old one; it is what both ways back
  // are measured against.
  await expect.poll(() => dock.boundingBox()).not.toEqual(whole);
  const zoomed = await dock.boundingBox();

  const ways = [
    { go: () => dock.dblclick(), goBack: () => panel.dblclick() },
    { go: () => dock.press('Enter'), goBack: () => page.keyboard.press('Enter') },
  ];
  for (const { go, goBack } of ways) {
    await go();
    // Without this wait, the pin of the map that is still shown could pass for the one that has
    // come back.
    await dock.waitFor({ state: 'detached' });
    await goBack();
    await expect.poll(() => dock.boundingBox()).toEqual(zoomed);
  }
  await page.keyboard.press('Control+z');
  await expect.poll(() => dock.boundingBox()).toEqual(whole);
});

test.each([
  { kind: 'camera', name: 'Container Yard', isHeldFirst: false },
  { kind: 'soft trigger', name: 'Yard Lights', isHeldFirst: true },
])(
  'a selection that begins on the pin of a $kind enlarges that part of the map, and does nothing else',
  async (pin) => {
    const { page, demo } = await openMap('Yard');
    const marker = onMap(page, pin.name);
    const { x = 0, y = 0, width = 0, height = 0 } = (await marker.boundingBox()) ?? {};
    const middle = { x: x + width / 2, y: y + height / 2 };
    // Control goes down either before the pointer reaches the pin or after it, so the cursor has
    // to change in both orders.
    if (pin.isHeldFirst) await page.keyboard.down('Control');
    await page.mouse.move(middle.x, middle.y);
    if (!pin.isHeldFirst) await page.keyboard.down('Control');
    const readCursor = () =>
      page.evaluate("getComputedStyle(document.querySelector('.mapItem:hover')).cursor");
    await expect.poll(readCursor).toMatch(/^url/); // the magnifying glass
    await page.mouse.down();
    // With the middle of the pin at 400, 300, the pointer ends at 250, 400: a rectangle of 150 by
    // 100 with one corner on the pin.
    await page.mouse.move(middle.x - 150, middle.y + 100);
    await page.mouse.up();
    await page.keyboard.up('Control');
    await expect.poll(async () => (await marker.boundingBox())?.x).not.toBe(x);

    await page.keyboard.press('Control+z'); // shows the whole map
    await expect.poll(() => marker.boundingBox()).toEqual({ x, y, width, height });
    // This comes before the click below, which does switch the trigger and would spoil the count.
    expect(demo.requests(urls.trigger).filter(({ method }) => method === 'POST')).toEqual([]);
    const lights = onMap(page, 'Yard Lights');
    await lights.click();
    await expect.poll(() => lights.getAttribute('aria-pressed')).toBe('true');
  },
);
