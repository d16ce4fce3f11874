/*
 * Runs the application against a demo web service with three recorders, two of which have had
 * their password changed. It then reads the status of each recorder from the store as text, until
 * two are refused and the third is connected.
 */
import { expect, test } from 'vitest';
import { startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { operator, serverDefaults } from '../../../../../test/browser/operator';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import { stopPolls } from '../../../../../test/browser/stopPolls';
import { getServerStatus } from '../../stores/aggregators/Server';
import ServerStore from '../../stores/ServerStore';
import { ConnectionText } from '../../types/ConnectionTypes';

const NORTH_GATE = 1;
const BOATHOUSE = 5;
const REFUSED = 'Login Failed (Invalid Credentials)';

const getStates = () => ServerStore.getServers().map((server) => ConnectionText[getServerStatus(server)]);

test('a recorder is connected to at once, though others refuse the log-in that it shares with them', async () => {
  stopPolls();
  startFakePhone();
  const demo = await startDemo({ recorders: ['northGate', 'boathouse', 'fieldStation'] });
  // Each recorder may have accounts of its own: what some say of a password tells nothing of the others.
  for (const recorder of [NORTH_GATE, BOATHOUSE])
    await demo.setPassword(recorder, operator.username, 'changed');
  // Only now, with both passwords changed: a log-in begun earlier could still succeed with the old
  // one.
  await startApplication(withServices({ url: demo.url, serverDefaults }));
  // The whole list has to match at one moment, so a third recorder still connecting keeps the poll
  // going.
  await expect.poll(getStates).toEqual([REFUSED, REFUSED, 'Connected']);
});
