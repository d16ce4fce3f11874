import { expect, test } from 'vitest';
import { UserPermissions } from '../../api-v2/permissions/UserPermissions';
import { Camera } from '../../api-v2/video/Camera';
import { addSystem } from '../address/testing/addSystem';
import { beginStep } from '../systems/progress';
import { may, type Right } from './rights';

type Rights = { live?: readonly string[]; recorded?: readonly string[] };

test.each<Rights & { who: string; camera?: Partial<Camera>; may: readonly Right[] }>([
  { who: 'has only views watches what is in them', live: ['base', 'views'], may: ['watch'] },
  { who: 'may only search', recorded: ['base', 'cameras'], may: ['search'] },
  {
    who: 'may do both, with a camera of which there are only recordings',
    live: ['base', 'cameras'],
    recorded: ['base', 'cameras'],
    camera: { isSearchOnly: true },
    may: ['search'],
  },
])('rights of somebody who $who', ({ live = [], recorded = [], camera, may: allowed }) => {
  const { server } = addSystem('1', {});
  const grant = (rights: readonly string[]) => Object.fromEntries(rights.map((right) => [right, true]));
  const permissions = { livePermissions: grant(live), searchPermissions: grant(recorded) };
  server.passthroughPermissions = Object.assign(new UserPermissions(), permissions);
  const item = Object.assign(new Camera(server, 5), camera);
  expect((['watch', 'search'] as const).filter((right) => may(right, item))).toEqual(allowed);
});

test('a camera on the screen may be watched on while its system logs in anew', () => {
  const system = addSystem('1', { isLoggedIn: true });
  const camera = new Camera(system.server, 5);
  system.server.passthroughPermissions = null;
  system.server.forgetLogin();
  expect(may('watch', camera)).toBe(false);
  system.loaded = false;
  beginStep(system, 'loggingIn');
  expect(may('watch', camera)).toBe(true);
});
