/*
 * Runs the application against a demo recorder that refuses log-ins, and counts how many log-ins
 * reach it. A case waits until the refusal shows as a state and as an alert, lets some polls pass,
 * lifts the refusal and lets polls pass again. The count at the end tells whether the application
 * has tried the same password anew.
 */
import { hurry } from '@brinmoor/chain';
import { expect, test } from 'vitest';
import { calmDown } from '../../../../../test/browser/connectedSite';
import { startDemo } from '../../../../../test/browser/demo';
import { auth, serverDefaults } from '../../../../../test/browser/operator';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import { stopPolls } from '../../../../../test/browser/stopPolls';
import { urls } from '../../../api-v2/head/urls';
import { getServerStatus } from '../../stores/aggregators/Server';
import ServerStore from '../../stores/ServerStore';
import SystemAlertsStore from '../../stores/SystemAlertsStore';
import { ConnectionText } from '../../types/ConnectionTypes';

const getStates = () => ServerStore.getServers().map((server) => ConnectionText[getServerStatus(server)]);
const getAlerts = () =>
  SystemAlertsStore.getConfigAlerts().flatMap(({ errors }) => errors.map(({ description }) => description));

// The refused path covers all requests to the recorder in one case and just the log-in in the
// other. Two log-ins are the refused one and another after the release; with one, the state stays
// refused although the demo would accept the password by then.
test.each([
  { reason: 'The recorder is off.', refused: { path: '*', recorder: 1 }, after: 'Connected', logIns: 2 },
  {
    reason: 'The account has expired.',
    refused: { path: urls.login, method: 'POST' },
    after: 'Login Refused',
    logIns: 1,
  },
])(
  'a log-in that is refused with "$reason" is sent $logIns times',
  async ({ reason, refused, after, logIns }) => {
    stopPolls();
    const demo = await startDemo({ recorders: ['northGate'] });
    await demo.answer(refused, { body: { success: false, errorText: reason } });
    await startApplication(withServices({ url: demo.url, auth, serverDefaults }));
    await expect.poll(getStates).toEqual(['Login Refused']);
    expect(getAlerts()).toEqual([reason]);

    const countRequests = async (path: string, method: string) =>
      (await demo.requests(path)).filter((request) => request.method === method).length;
    const askAgain = async () => {
      // With 3 requests so far, the poll ends at 5, so that a whole round has passed in which a
      // log-in could have been sent.
      const asked = await countRequests(urls.getCameraList, 'GET');
      await expect
        .poll(() => {
          hurry();
          return countRequests(urls.getCameraList, 'GET');
        })
        .toBeGreaterThan(asked + 1); // the first of them has been answered
      await calmDown();
    };
    await askAgain();
    expect(await countRequests(urls.login, 'POST')).toBe(1);
    await demo.release(refused);
    await askAgain();
    await expect.poll(getStates).toEqual([after]);
    expect(await countRequests(urls.login, 'POST')).toBe(logIns);
  },
);
