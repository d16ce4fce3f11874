/*
 * Runs the application in a browser against a demo web service and follows a recorder that drops
 * out of that service's list. Both tests begin with `loseDepot`, which ends with the depot shown,
 * ticked and reported as failed. From there one test lets the service list it again, and the other
 * removes it by hand. The stores are polled where an answer has to arrive first.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { startDemo } from '../../../../../test/browser/demo';
import { sleepThrough } from '../../../../../test/browser/sleepThrough';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import ApplicationActions from '../../actions/ApplicationActions';
import { PageTypes } from '../../libs/PageTypes';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import ServiceStore from '../ServiceStore';
import SystemAlertsStore from '../SystemAlertsStore';
import { countServers } from './missingServers';
import { getConnectedServers } from './Server';

const getConnected = () => getConnectedServers().map(({ name }) => name);
const getAlerts = () =>
  SystemAlertsStore.getConfigAlerts().flatMap(({ errors }) =>
    errors.map(({ server, description }) => `${server?.name}: ${description}`),
  );

const depot = page.getByRole('checkbox', { name: 'Harbour Depot' });

/** Both recorders were in use in the run before. Now the web service lists the warehouse alone, and has done so for a while. */
async function loseDepot() {
  const demo = await startDemo({ recorders: ['depot', 'warehouse'] });
  // `getMissingServers` takes the id from between the service key and the closing slash, so
  // `web1/12/` gives `12`. That is the id listed below, which leaves `web1/2/` as the missing one.
  const { restart } = await startApplication({
    ...withServices({ url: demo.url }),
    servers: {
      servers: ['web1/2/', 'web1/12/'].map((serverKey) => ({
        serverKey,
        enabled: true,
        loginType: ServerLoginTypes.none,
      })),
    },
  });
  // Both must have been listed before the list shrinks: a key without a stored `listedName` is
  // never reported as missing.
  await expect.poll(getConnected).toHaveLength(2);
  const list = [{ id: '12', name: 'Warehouse', login: false }];
  await demo.answer('serverlist.web', { body: { success: true, list } });
  await restart();
  await expect.poll(getConnected).toEqual(['Warehouse']);
  ApplicationActions.changePage(PageTypes.servers);
  await expect.element(page.getByRole('checkbox', { name: 'Warehouse' })).toBeVisible();
  expect([depot.query(), getAlerts()]).toEqual([null, []]); // it may only be starting

  sleepThrough(20_000);
  ApplicationActions.changePage(PageTypes.doors);
  ApplicationActions.changePage(PageTypes.servers);
  await expect.element(depot).toBeChecked();
  await expect.element(page.getByText('Connection Failed')).toBeVisible();
  await expect.poll(getAlerts).toEqual(['Harbour Depot: Connection Failed']);
  return demo;
}

test('a recorder that its web service lists no more is missed until it is back', async () => {
  const demo = await loseDepot();
  await demo.release('serverlist.web');
  ApplicationActions.changePage(PageTypes.doors);
  await expect.poll(getConnected).toHaveLength(2);
  await expect.poll(getAlerts).toEqual([]);
});

test('a recorder that is gone for good is missed, and counts with its web service, until the user removes it', async () => {
  await loseDepot();
  const count = () => ServiceStore.getServices().map(countServers);
  expect(count()).toEqual([2]);
  // Until this click the count is 2, one listed recorder plus one missing. Removal takes the depot
  // out of the enabled keys, so 1 remains.
  await depot.click();
  await page.getByRole('button', { name: 'Remove', exact: true }).click();
  await expect.element(depot).not.toBeInTheDocument();
  expect(getAlerts()).toEqual([]);
  expect(count()).toEqual([1]);
});
