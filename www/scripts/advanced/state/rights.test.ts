/*
 * Checks what `may` and `isModeAllowed` make of granted permissions. One test goes through fixed
 * grants, the other through a log-in that is lost, where rights noted earlier stand in until they
 * are forgotten.
 */
import { expect, test } from 'vitest';
import { UserPermissions } from '../../api-v2/permissions/UserPermissions';
import { Camera } from '../../api-v2/video/Camera';
import { addSystem } from '../address/testing/addSystem';
import { forgetRights, isModeAllowed, may, noteRights, type Right } from './rights';
import { state } from './state';

type Rights = { live?: readonly string[]; recorded?: readonly string[] };

// `watch` needs only the live `base`, so the first user has it without `cameras`. In the last case
// both areas grant enough, and `isSearchOnly` alone takes `watch` away.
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
  // Rights that aren't named are left out, not false; the filter below drops both alike.
  const grant = (rights: readonly string[]) => Object.fromEntries(rights.map((right) => [right, true]));
  const permissions = { livePermissions: grant(live), searchPermissions: grant(recorded) };
  server.passthroughPermissions = Object.assign(new UserPermissions(), permissions);
  const item = Object.assign(new Camera(server, 5), camera);
  expect((['watch', 'search'] as const).filter((right) => may(right, item))).toEqual(allowed);
});

test('while a lost session is renewed, everything is offered as before', () => {
  const { server } = addSystem('1', { isLoggedIn: true, cameras: [5] });
  const isOffered = () => isModeAllowed('live') && may('watch', server);
  server.passthroughPermissions = null;
  // Has to come before `forgetLogin`: noted rights hold only if they were noted while logged in.
  noteRights(server);
  server.forgetLogin();
  // An unloaded system still counts for the mode because it has a camera, 5.
  for (const { instance } of state.serversInfo) instance.loaded = false;
  expect(isOffered()).toBe(true);
  forgetRights(server);
  expect(isOffered()).toBe(false);
});
