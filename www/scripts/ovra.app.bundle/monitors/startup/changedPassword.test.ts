/*
 * Checks that a password which recorders have refused isn't sent on to the rest of the site, and
 * what gets it tried after all. Both tests start from the same site of three recorders and an
 * outdated password, and read the outcome from the connection states. The first also counts the
 * log-ins that reach the demo, as a recorder that was spared looks the same as one that has
 * refused.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { calmDown, nextTurn } from '../../../../../test/browser/connectedSite';
import { startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { serverNamed } from '../../../../../test/browser/knownRecorders';
import { operator, serverDefaults } from '../../../../../test/browser/operator';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import { stopLongTimers } from '../../../../../test/browser/stopLongTimers';
import { stopPolls } from '../../../../../test/browser/stopPolls';
import { urls } from '../../../api-v2/head/urls';
import ServerActions from '../../actions/ServerActions';
import { getServerStatus } from '../../stores/aggregators/Server';
import ServerStore from '../../stores/ServerStore';
import { ConnectionText } from '../../types/ConnectionTypes';

const REFUSED = 'Login Failed (Invalid Credentials)';

const getStates = () => ServerStore.getServers().map((server) => ConnectionText[getServerStatus(server)]);

/** Starts with the password of before, which the recorders of a site don't take any more. */
async function startWithOldPassword() {
  stopPolls();
  startFakePhone();
  const passTime = stopLongTimers();
  const demo = await startDemo({ recorders: ['northGate', 'boathouse', 'fieldStation'] });
  await startApplication(
    withServices({ url: demo.url, serverDefaults: { ...serverDefaults, password: 'old' } }),
  );
  await expect.poll(getStates).toEqual([REFUSED, REFUSED, REFUSED]);
  await calmDown();
  const countLogins = async () =>
    (await demo.requests(urls.login)).filter(({ method }) => method === 'POST').length;
  return { demo, passTime, countLogins };
}

test('a password that two recorders have refused is kept from the others, until the user wants it tried', async () => {
  const { countLogins } = await startWithOldPassword();
  // Two log-ins for three recorders: the third shows the refusal without having been asked.
  expect(await countLogins()).toBe(2);
  for (const phase of ['pause', 'resume']) {
    document.dispatchEvent(new Event(phase));
    await nextTurn();
  }
  await calmDown();
  expect([await countLogins(), getStates()]).toEqual([2, [REFUSED, REFUSED, REFUSED]]);
  for (const server of ServerStore.getServers()) {
    ServerActions.disableServer(server);
    await nextTurn();
    ServerActions.enableServer(server);
  }
  // Switching a recorder off and on gets the password tried there again, so three log-ins are
  // added to the first two: 2 + 3 = 5.
  await expect.poll(countLogins).toBe(5);
});

test('a recorder with a password of its own is connected to by itself, though others have refused that', async () => {
  const { demo, passTime } = await startWithOldPassword();
  const spared = serverNamed('Field Station');
  await demo.setPassword(spared.id, operator.username, 'old');
  // From here Date.now stands still 120,000 ms ahead, so that code which compares times takes two
  // minutes for passed.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 120_000);
  onTestFinished(() => clock.mockRestore());
  expect(passTime()).toBe(1);
  // Field Station alone was given the password that the application still sends, so the other two
  // keep their refusal.
  await expect.poll(getStates).toEqual([REFUSED, REFUSED, 'Connected']);
});
