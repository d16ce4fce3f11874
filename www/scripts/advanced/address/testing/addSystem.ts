/*
 * Gives tests a system with cameras and full permissions in the shared state, without a server
 * behind it. The entry goes in at once and is taken out when the test ends, so it has to be called
 * while a test runs.
 */
import { onTestFinished } from 'vitest';
import {
  LiveUserPermissions,
  SearchUserPermissions,
  UserPermissions,
} from '../../../api-v2/permissions/UserPermissions';
import { Server } from '../../../api-v2/Server';
import { Service } from '../../../api-v2/Service';
import { Camera } from '../../../api-v2/video/Camera';
import type { SystemRecord } from '../../core/records';
import { state } from '../../state/state';
import { beginStep, type Progress } from '../../systems/progress';

const service = new Service('http://nowhere.test');

const base = { base: true, cameras: true };
/**
 * One object serves all systems of a test file; changing it for one system would change it for the
 * others.
 */
const everything = new UserPermissions(
  Object.assign(new LiveUserPermissions(), base),
  Object.assign(new SearchUserPermissions(), base),
);

type Options = { cameras?: readonly number[]; progress?: Progress; isLoggedIn?: boolean };

/** Puts a system into the shared state until the test ends. Nobody loads it but the test. */
export function addSystem(
  id: string,
  { cameras = [], progress = 'loaded', isLoggedIn }: Options,
): SystemRecord {
  // For the id "1", the last argument is "session-1" when logged in, and otherwise "1".
  const server = new Server(service, `System ${id}`, id, isLoggedIn, isLoggedIn ? `session-${id}` : id);
  const system: SystemRecord = {
    server,
    cameras: cameras.map((camera) => new Camera(server, camera, undefined, `Camera ${camera}`)),
    devices: [],
    audio: [],
    triggers: [],
    loaded: progress === 'loaded',
  };
  server.passthroughPermissions = server.userPermissions = everything;
  const entry = {
    instance: system,
    loginFailed: false,
    loginError: false,
    loginCanceled: false,
    configError: false,
  };
  state.serversInfo.push(entry);
  // The place is looked up at the end, since other systems may have come or gone by then.
  onTestFinished(() => void state.serversInfo.splice(state.serversInfo.indexOf(entry), 1));
  beginStep(system, progress);
  return system;
}
