/*
 * Locks a recorder that took no log-in before, and sets the default log-in of its web service
 * either before or after that. In both orders the recorder must end up logged in and connected,
 * without the user logging in to it by hand.
 */
import { expect, test, vi } from 'vitest';
import { calmDown, connectSite } from '../../../../../test/browser/connectedSite';
import { serverNamed } from '../../../../../test/browser/knownRecorders';
import { operator } from '../../../../../test/browser/operator';
import ServiceActions from '../../actions/ServiceActions';
import { getServerStatus } from '../../stores/aggregators/Server';
import { ConnectionTypes } from '../../types/ConnectionTypes';

test.each([
  { order: 'before', isLockedFirst: false },
  { order: 'after', isLockedFirst: true },
])(
  'a recorder that was open to all is logged in to with the default log-in that its web service got $order it was locked',
  async ({ isLockedFirst }) => {
    const { demo, service } = await connectSite({ recorders: ['warehouse'] }, { useCredentials: false });
    expect(serverNamed('Warehouse').isLoggedIn()).toBe(false);
    // The real list serves as the pattern for the false answer, which differs from it just in that
    // a log-in is asked for.
    const { list } = await (await fetch(`${demo.url}serverlist.web?output=json`)).json();

    const lock = async () => {
      await demo.answer('serverlist.web', { body: { list: [{ ...list[0], login: true }] } });
      ServiceActions.lookForServers(service);
      await expect.poll(() => serverNamed('Warehouse').loginRequired).toBe(true);
      await calmDown();
    };
    const setDefaultLogin = async () => {
      const userData = {
        useDefaultCredentials: true,
        defaultUsername: operator.username,
        defaultPassword: operator.password,
      };
      ServiceActions.setUserData({ service, userData });
      await calmDown();
    };
    if (isLockedFirst) {
      await lock();
      // Without a default log-in there is nothing to log in with yet, so the recorder has to wait
      // in this state.
      expect(getServerStatus(serverNamed('Warehouse'))).toBe(ConnectionTypes.loginRequired);
    }
    await setDefaultLogin();
    if (!isLockedFirst) await lock();

    await expect
      .poll(() => {
        // Moves the fake time on by a second at each look, so that timers on the way to the log-in
        // fall due.
        vi.advanceTimersByTime(1000);
        return serverNamed('Warehouse').isLoggedIn();
      })
      .toBe(true);
    await calmDown();
    expect(getServerStatus(serverNamed('Warehouse'))).toBe(ConnectionTypes.connected);
  },
);
