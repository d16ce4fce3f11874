/*
 * Ends the sessions of a running demo site and checks that the application logs in again, whether
 * the loss shows in a periodic check or in something the user does. A test ends the sessions with
 * the demo, sets off a check or an action, and polls until its effect has reached the demo or the
 * stores. Where log-ins are counted, calmDown comes before takeRequests, so that a log-in too many
 * would still be seen. takeRequests hands over what has gathered since its last call, which lets
 * the loops compare round by round.
 */
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { calmDown, connectSite } from '../../../../../test/browser/connectedSite';
import { serverNamed } from '../../../../../test/browser/knownRecorders';
import {
  EXTERNAL_LOGIN,
  failCheck,
  getStates,
  LOGIN,
  logInsOf,
} from '../../../../../test/browser/lostConnections';
import { getSensor } from '../../../../../test/browser/securityDevices';
import * as KZWEB2 from '../../../api-v2';
import { waitForTriggers } from '../../../api-v2/events/TriggerSwitch';
import CameraActions from '../../actions/CameraActions';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import ServerActions from '../../actions/ServerActions';
import ApplicationStore from '../../stores/ApplicationStore';
import CameraStore from '../../stores/CameraStore';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import SoftTriggerStore from '../../stores/SoftTriggerStore';
import { ConnectionTypes } from '../../types/ConnectionTypes';
import { PTZControlDirections, ptzTypes } from '../../types/PtzTypes';
import { SecurityIntegrationActionManager } from '../../utils/managers/SecurityIntegrationActionManager';
import { switchTrigger } from '../../utils/switchTrigger';

const { unlock } = KZWEB2.securityIntegrationsSensorAction;

describe('a lost session', () => {
  test.each([
    { device: 'a phone', serviceLogin: 'none', logIns: [LOGIN] },
    { device: 'a phone', serviceLogin: 'qdm', logIns: [EXTERNAL_LOGIN, LOGIN] },
    { device: 'a desktop browser', serviceLogin: 'qdm', logIns: [EXTERNAL_LOGIN, LOGIN] },
  ] as const)(
    'is renewed on $device after a restart of the web service ($serviceLogin)',
    async ({ device, serviceLogin, logIns }) => {
      const { demo, takeRequests } = await connectSite({ serviceLogin });
      // Taken away after the site is connected, so that the renewal alone runs without the shell.
      if (device === 'a desktop browser') window.phoneShell = undefined;
      await demo.endSessions();
      await failCheck();
      await expect.poll(() => demo.openLogins()).toMatchObject({ recorder: 1 });
      await calmDown();
      // The order counts: the web service's own log-in has to come before the recorder's. It is
      // made anew because onSessionLost ends it before the refresh starts.
      expect(logInsOf(await takeRequests())).toEqual(logIns);
      expect(getStates()).toEqual([ConnectionTypes.connected]);
    },
  );

  test('of a web service is renewed twice within a minute for taps on doors, which open once', async () => {
    // Without credentials for the recorder, the web service's log-in is the one that each round
    // expects.
    const { demo, takeRequests } = await connectSite(
      { recorders: ['depot'], serviceLogin: 'qdm' },
      { useCredentials: false },
    );
    const manager = new SecurityIntegrationActionManager();
    onTestFinished(() => manager.cleanup());
    await expect.poll(SecurityIntegrationsStore.getAllSensors).not.toEqual([]);
    const locks = [getSensor('mainGateLock'), getSensor('sideGateLock')];
    // The second loss follows straight on the first renewal, so a tap must get its log-in without
    // any wait between losses.
    for (const sensor of locks) {
      await demo.endSessions();
      SecurityIntegrationsActions.performSensorAction({ sensor, action: unlock });
      await expect.poll(async () => (await demo.sensorActions()).at(-1)?.sensor).toBe(sensor.id);
      await calmDown();
      expect(logInsOf(await takeRequests())).toEqual([EXTERNAL_LOGIN]);
    }
    // An action that is sent again after the log-in must not be carried out twice: two locks, two
    // entries.
    expect(await demo.sensorActions()).toHaveLength(locks.length);
    expect(ApplicationStore.getMessageDialogData()).toBeNull();
  });

  test('of a recorder is renewed twice within a minute for taps on a trigger', async () => {
    const { demo, takeRequests } = await connectSite();
    const [opener] = SoftTriggerStore.getTriggers(serverNamed('North Gate'));
    if (!opener) throw new Error('A trigger was expected.');
    for (const count of [1, 2]) {
      await demo.endSessions();
      switchTrigger(opener);
      await expect.poll(() => demo.triggerSwitches()).toHaveLength(count);
      await calmDown();
      expect(logInsOf(await takeRequests())).toEqual([LOGIN]);
      switchTrigger(opener);
      // The second switch has to be through before the next round ends the sessions, or it would
      // run into that loss itself.
      await waitForTriggers(opener.server);
    }
    expect(ApplicationStore.getMessageDialogData()).toBeNull();
  });

  test('of a recorder is renewed for a camera that is told to move, which then does, and stops', async () => {
    const { demo } = await connectSite();
    const camera = CameraStore.getCameras().find((each) => each.getPtzType() === ptzTypes.standard);
    if (!camera) throw new Error('A PTZ camera was expected.');
    const { up, none } = PTZControlDirections;
    // Where its answer is late, a stop is sent once more.
    const getMoves = async () => [...new Set((await demo.ptzCommands()).map(({ value }) => value))];
    await demo.endSessions();
    CameraActions.ptzMove({ camera, direction: up });
    // The stop is given after the move has arrived, so that it can't overtake a move that still
    // waits for the log-in.
    await expect.poll(getMoves).toEqual(['up']);
    CameraActions.ptzMove({ camera, direction: none });
    // The Set keeps the first of equal values in their order: 'up', 'none', 'none' gives 'up',
    // 'none'.
    await expect.poll(getMoves).toEqual(['up', 'none']);
    expect(ApplicationStore.getActiveSnackbar()).toBeUndefined();
  });

  test('is renewed once its recorder can be logged in to again', async () => {
    const { demo } = await connectSite();
    await demo.refuseLogins('1', 500);
    await demo.endSessions();
    await failCheck();
    await expect.poll(getStates).toEqual([ConnectionTypes.loginFailed]);
    // Called without a status, this lifts the refusal. The test sets off nothing more, so the next
    // try has to come from the application.
    await demo.refuseLogins('1');
    await expect.poll(getStates).toEqual([ConnectionTypes.connected]);
  });

  test('is renewed once a minute when no check ever succeeds', async () => {
    const { takeRequests } = await connectSite();
    const gate = serverNamed('North Gate');
    // Whatever log-in went before, a check gets this same answer at once, so a new session looks
    // as lost as the old one.
    vi.spyOn(gate, 'checkSession').mockImplementation((callback) =>
      callback(new KZWEB2.ResponseStatus(true), false),
    );
    for (let minute = 0; minute < 2; minute += 1) {
      await failCheck();
      await calmDown();
      // This check falls into the time that quietUntil sets in reconnectWhenNeeded, so it leads to
      // no log-in. The next round's failCheck does again, which makes one LOGIN for each of the
      // two rounds.
      ServerActions.checkSession(gate);
      await calmDown();
      expect(logInsOf(await takeRequests())).toEqual([LOGIN]);
    }
  });
});
