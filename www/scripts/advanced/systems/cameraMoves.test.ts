/*
 * Ends a session behind the page's back and checks which PTZ commands still arrive. The camera is
 * steered through cameraMoves, while StateManager and keepAlive are set up once beforehand.
 */
import { expect, onTestFinished, test } from 'vitest';
import { ptzDirections } from '../../api-v2/head/mediaTypes';
import { cameraMoves } from './cameraMoves';
import { keepAlive } from './keepAlive';
import { logIn } from './logIn';
import { logOut } from './logOut';
import { StateManager } from './StateManager';
import { startDemoSystems } from './testing/startDemoSystems';

new StateManager();
keepAlive();

test('where a session has ended, a camera moves after the next log-in, if somebody still wants it', async () => {
  const { demo, first } = await startDemoSystems({ recorders: ['northGate'] });
  onTestFinished(() => logOut(first));
  await logIn(first, { by: 'password', username: 'operator', password: 'pä ss&1' });
  const camera = first.cameras.find(({ ptz }) => ptz);
  if (!camera) throw new Error('The gate has no PTZ camera.');
  const commands = async () => (await demo.ptzCommands()).map(({ value }) => value);
  // The session ends only at the demo, so the page still takes the system for loaded when the move
  // is made.
  await demo.endSessions();
  cameraMoves.move(camera, ptzDirections.up);
  // The stop waits until the first command has arrived, so the final list also shows their order.
  await expect.poll(commands).toEqual(['up']);
  cameraMoves.move(camera, ptzDirections.none);
  await expect.poll(commands).toEqual(['up', 'none']);
});
