/*
 * Opens the information page of a demo recorder and follows its two tables through a failed
 * reading, a changed one and an empty one. Publishing `serverLoaded` is what makes the page read
 * again.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { answerOf } from '../../../../../test/browser/answerOf';
import { urls } from '../../../api-v2/head/urls';
import { publish } from '../../core/bus';
import { loadSystem } from '../../systems/loadSystem';
import { StateManager } from '../../systems/StateManager';
import { startDemoSystems } from '../../systems/testing/startDemoSystems';
import { openPage } from '../testing/openPage';

new StateManager();

const user = (username: string, streams: number) => ({ username, streams, level: 3, address: '10.0.0.1' });

test('a list that could not be read says so, and a new one touches only what has changed', async () => {
  const { demo, first } = await startDemoSystems({ recorders: ['depot'] });
  await loadSystem(first);
  await demo.answer(urls.serverUsers, { status: 500 });
  const { container } = await openPage('pageSystemInformation', first);
  await expect.element(page.getByText('The list could not be read.')).toBeVisible();
  await expect.element(page.getByRole('row', { name: 'Number Plates' })).toHaveTextContent('Failed (12)');

  const readAgain = async (...users: object[]) => {
    await demo.answer(urls.serverUsers, { body: { success: true, users } });
    publish('serverLoaded', first.server.id, true);
  };
  // The two Anns differ only in their streams, so the table has to cope with rows that have the
  // same name and address.
  await readAgain(user('Ann', 1), user('Ann', 2), user('Zoe', 1));
  const zoe = page.getByRole('row', { name: 'Zoe' });
  await zoe.click();
  const touched = new Set<string | undefined>();
  const observer = new MutationObserver((changes) => {
    // Notes the first cell of the row in which something changed, or an empty text for a change
    // outside the cells of a row.
    for (const { target } of changes)
      touched.add(target.parentElement?.closest('tr')?.cells[0]?.textContent ?? '');
  });
  observer.observe(container, { subtree: true, childList: true, attributes: true, characterData: true });
  // Only Zoe's streams differ, 4 instead of 1. Her row alone may be touched, and it has to stay
  // selected, so it must be updated and not replaced.
  await readAgain(user('Ann', 1), user('Ann', 2), user('Zoe', 4));
  await expect.element(zoe).toHaveTextContent(/Full Admin.*4/);
  observer.disconnect();
  expect([...touched]).toEqual(['Zoe']);
  await expect.element(zoe).toHaveAttribute('aria-selected', 'true');

  // A recorder that restarts has its plug-ins still, and nobody who is connected.
  await demo.answer(urls.serverPlugins, { lists: 'empty' });
  // Both lists now come back empty: the users vanish, but the plug-ins last.
  await readAgain();
  await expect.element(page.getByText('Nobody is connected.')).toBeVisible();
  await answerOf((callback) => first.server.getSystemPluginInfo(callback)); // after that of the page
  await expect.element(page.getByRole('row', { name: 'Number Plates' })).toBeVisible();
});
