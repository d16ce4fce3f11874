/*
 * Runs a hold against a demo recorder whose sessions have been ended after the log-in. The move
 * has to reach the camera all the same, and letting go has to add the stop after it.
 */
import { expect, onTestFinished, test } from 'vitest';
import { ptzDirections } from '../../../api-v2/head/mediaTypes';
import { keepAlive } from '../../systems/keepAlive';
import { logIn } from '../../systems/logIn';
import { logOut } from '../../systems/logOut';
import { StateManager } from '../../systems/StateManager';
import { startDemoSystems } from '../../systems/testing/startDemoSystems';
import { Hold } from './Hold';

new StateManager();
keepAlive();

test('where a session has ended, a camera moves after the next log-in, if somebody still wants it', async () => {
  const { demo, first } = await startDemoSystems({ recorders: ['northGate'] });
  onTestFinished(() => logOut(first));
  await logIn(first, { by: 'password', username: 'operator', password: 'pä ss&1' });
  const camera = first.cameras.find(({ ptz }) => ptz);
  if (!camera) throw new Error('The gate has no PTZ camera.');
  // A stop is sent once more where its answer takes long.
  const commands = async () => (await demo.ptzCommands()).slice(0, 2).map(({ value }) => value);
  await demo.endSessions();
  const hold = new Hold(0, camera);
  hold.move(ptzDirections.up);
  await expect.poll(commands).toEqual(['up']);
  // The hand lets go only once 'up' has arrived, so the two commands stand in a fixed order: the
  // move, then the 'none' that the end of the hold sends.
  hold.end();
  await expect.poll(commands).toEqual(['up', 'none']);
});
