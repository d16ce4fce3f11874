/*
 * Makes the library throw inside `fetchViews`, and expects the call to end in `fetchViewsError`
 * for that recorder all the same.
 */
import { expect, test } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { nextAction } from '../../../../test/browser/nextAction';
import * as KZWEB2 from '../../api-v2';
import ServiceActions from './ServiceActions';
import ViewActions from './ViewActions';

test('fetching views ends as a failure when the resource key could not be had', async () => {
  const service = addService('http://gate.example');
  service.csrf = true;
  const server = new KZWEB2.Server(service, 'Warehouse', '12', false);
  ServiceActions.fetchServersSuccess(service, [server]);
  // Begun before the fetch, as the failure may be told while `fetchViews` is still running.
  const failed = nextAction(ViewActions.fetchViewsError);

  ViewActions.fetchViews(server);

  expect((await failed).payload).toBe(server);
});
