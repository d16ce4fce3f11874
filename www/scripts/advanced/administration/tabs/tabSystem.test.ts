/*
 * Drives the system tab in a browser against a demo recorder, and checks the helpers that put its
 * hardware facts into words. Each tab test starts its own recorder, loads the system and opens the
 * tab, so the path from reading through typing and sending to reading again is run whole. Answers
 * that differ from the recorder's own are prepared before the step that asks for them. The last
 * tests call the text helpers directly, without a page.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { urls } from '../../../api-v2/head/urls';
import { publish, subscribe } from '../../core/bus';
import { loadSystem } from '../../systems/loadSystem';
import { StateManager } from '../../systems/StateManager';
import { startDemoSystems } from '../../systems/testing/startDemoSystems';
import { describeHardware, memoryText, startText } from '../systems/describeHardware';
import { openPage } from '../testing/openPage';

// Made for its effect alone, once and before any test; nothing holds on to it.
new StateManager();

/**
 * A locator looks its element up anew at each use, so these two serve every page that the tests
 * open.
 */
const name = page.getByLabelText('System name');
const apply = page.getByRole('button', { name: 'Apply' });

test('a new name is sent as it was typed, and counts once the recorder has taken it', async () => {
  const { demo, first } = await startDemoSystems({ recorders: ['warehouse'] });
  await loadSystem(first);
  const renamed = vi.fn();
  subscribe('systemNameChanged', renamed);
  await openPage('tabSystem', first);
  await expect.element(name).toHaveValue('Warehouse');
  await expect.element(apply).toBeDisabled();
  // A blank differs from the stored name and so counts as an edit, yet Apply stays disabled
  // because nothing is left of it after trimming.
  await name.fill(' ');
  await expect.element(apply).toBeDisabled();
  await name.fill('Tom & Jerry <b>');

  // What the recorder tells meanwhile changes all but the field.
  const system = { success: true, systemName: 'Store', utf8Enabled: true };
  // Five facts are as many as the tab wants before it shows its hardware table; with one fewer,
  // the serial number below would stay invisible.
  const hardware = { serialNumber: 'SN-9', motherboard: 'M', bios: 'B', processor: 'P', os: 'O' };
  // The answer has to be ready before the topic is published, since that is what makes the tab
  // read again.
  await demo.answerOne({ path: urls.systemInfo, method: 'GET' }, { body: { ...system, ...hardware } });
  publish('serverLoaded', first.server.id, true);
  await expect.element(page.getByText('SN-9')).toBeVisible();
  await expect.element(name).toHaveValue('Tom & Jerry <b>');

  const refusal = { body: { success: false, errorText: 'The recorder is busy.' } };
  await demo.answerOne({ path: urls.systemInfo, method: 'POST' }, refusal);
  await apply.click();
  const alert = page.getByRole('alertdialog');
  await expect.element(alert).toHaveTextContent('Could not update system name. The recorder is busy.');
  await alert.getByRole('button', { name: 'OK' }).click();
  await expect.element(name).toHaveValue('Tom & Jerry <b>');
  // A refusal leaves the server's name as it was and tells nobody of a new one.
  expect([first.server.name, renamed.mock.calls.length]).toEqual(['Warehouse', 0]);

  await apply.click();
  await expect.poll(() => renamed.mock.calls).toEqual([[first.server, 'Tom & Jerry <b>']]);
  // Apply was pressed twice, but the refused attempt changed nothing, so one change is recorded.
  expect((await demo.changes()).map(({ fields }) => fields)).toEqual([{ name: 'Tom & Jerry <b>' }]);
  await expect.element(apply).toBeDisabled();
});

test('what could not be read is read again, and a change that was carried out without an answer counts as stored', async () => {
  const { demo, first } = await startDemoSystems({ recorders: ['warehouse'] });
  await loadSystem(first);
  await demo.answerOne({ path: urls.systemInfo, method: 'GET' }, { status: 500 });
  await openPage('tabSystem', first);
  await expect.element(page.getByText('The system information could not be read.')).toBeVisible();
  await expect.element(name).not.toBeVisible();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect.element(name).toHaveValue('Warehouse');

  await name.fill('Store');
  // The recorder takes the name, but the tab gets an error. Reading again then finds "Store" on
  // both sides, which ends the edit and disables Apply.
  const lost = { status: 500, isCarriedOut: true } as const;
  await demo.answerOne({ path: urls.systemInfo, method: 'POST' }, lost);
  await apply.click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'OK' }).click();
  await expect.element(apply).toBeDisabled();
  await expect.element(name).toHaveValue('Store');
});

test('a system takes texts in all languages once the user has agreed', async () => {
  const { demo, first } = await startDemoSystems({ recorders: ['warehouse'] });
  await loadSystem(first);
  // This holds for one reading. The one that follows the user's consent gets the recorder's own
  // answer, which by then says UTF-8.
  const old = { body: { success: true, systemName: 'Warehouse', utf8Enabled: false } };
  await demo.answerOne({ path: urls.systemInfo, method: 'GET' }, old);
  await openPage('tabSystem', first);
  await page.getByRole('button', { name: 'Enable UTF-8 Support' }).click();
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect.element(page.getByText('This system keeps its texts as UTF-8')).toBeVisible();
  const posts = (await demo.requests(urls.systemInfo)).filter(({ method }) => method === 'POST');
  expect(posts.map(({ form }) => Object.fromEntries(form).utf8Enabled)).toEqual(['true']);
});

// Units go up in steps of 1000, so 2 ** 34, about 17.18e9, reads 17 GB. Rounding comes after the
// unit is chosen: 999.6e6 is below 1e9 and becomes 1000 MB, not 1 GB. Zero and an empty text give
// nothing, and what is no number stays as it is.
test.each([
  [0, ''],
  ['', ''],
  [999, '999 B'],
  [1000, '1 KB'],
  [999.6e6, '1000 MB'],
  [1e9, '1 GB'],
  [2 ** 34, '17 GB'],
  [`${2 ** 40}`, '1 TB'],
  ['much', 'much'],
])('a memory of %o bytes reads "%s"', (bytes, text) => expect(memoryText(bytes)).toBe(text));

// The hour 21 becomes 09 PM in whatever time zone the browser runs, and a text that is no time
// comes back unchanged.
test('the start of a recorder is told in its own digits, and an unknown model is software', () => {
  expect(startText('2026-03-07T21:05:07Z')).toBe('03/07/2026 09:05:07 PM');
  expect(startText('long ago')).toBe('long ago');
  const hardware = { serialNumber: '', modelNumber: 'unknown', motherboard: '', bios: '', processor: '' };
  const facts = describeHardware({ ...hardware, totalMemory: '', os: '', runningSince: null });
  expect(facts.filter(Boolean)).toEqual(['Software']);
});
