/*
 * Runs the table of soft triggers against a demo system in a real browser and checks whom it asks
 * about. A spy on `getStatus` tells which triggers the last request named, and the state column
 * which answers are still followed. The steps build on one another: scroll, filter by a state,
 * clear the filter, sort by state.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { loadSystem } from '../systems/loadSystem';
import { StateManager } from '../systems/StateManager';
import { startDemoSystems } from '../systems/testing/startDemoSystems';
import { SoftTriggersTable } from './SoftTriggersTable';

new StateManager();

// One test, since the table lives as long as the page.
test('only the states of the rows in sight are asked for, and all while the states decide which ones those are', async () => {
  const { first: campus } = await startDemoSystems({ recorders: ['campus'] });
  await loadSystem(campus);
  await expect.poll(() => campus.triggers.length).toBeGreaterThan(30);
  const count = campus.triggers.length;
  const place = document.body.appendChild(document.createElement('div'));
  const table = new SoftTriggersTable(place);
  const area = place.querySelector('.rows') as HTMLElement;
  // With more than 30 rows in 100 pixels, the last ones start out of sight.
  area.style.cssText = 'height: 100px; overflow: auto';
  const getStatus = vi.spyOn(campus.server, 'getStatus');
  const asked = () => campus.triggers.filter((trigger) => getStatus.mock.lastCall?.[1]?.includes(trigger));
  const rows = () => [...place.querySelectorAll<HTMLElement>('tbody tr:not([hidden])')];
  const states = () => rows().map((row) => row.querySelector('.t_state')?.textContent);
  const head = page.getByRole('button', { name: 'State' });
  const filter = page.getByRole('searchbox');

  table.follow(true);
  await expect.poll(() => states()[0]).toBe('Normal');
  expect(asked().length).toBeLessThan(count / 2);
  expect(states().at(-1)).toBe('Unknown');
  const above = asked();

  area.scrollTop = area.scrollHeight;
  await expect.poll(() => states().at(-1)).toBe('Normal');
  expect(states()[0]).toBe('Unknown');
  // The rows above have been left, so none of them may be in the last request.
  expect(asked().filter((trigger) => above.includes(trigger))).toEqual([]);

  await userEvent.hover(rows().at(-1) as Element); // from here on, no row comes or goes by itself
  await filter.click();
  await filter.fill('normal');
  await expect.poll(() => rows().length).toBe(count);
  // Any row might turn out to be normal, so the filter needs the states of all triggers, in sight
  // or not.
  expect(asked()).toHaveLength(count);
  await filter.fill('');
  await expect.poll(() => asked().length).toBeLessThan(count / 2);

  await head.click();
  await expect.poll(() => new Set(states())).toEqual(new Set(['Normal']));
  table.follow(false);
});
