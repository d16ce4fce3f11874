/*
 * Checks which rows the configuration tree shows for given rights and devices, and what a click on
 * them asks for. One tree, made before the tests, serves them all: each test changes the records,
 * publishes a topic and waits for the tree to follow. The first three rows stand there whatever
 * the rights, so the list that is compared leaves them out.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import * as KZWEB2 from '../../../api-v2';
import { ConfigUserPermissions, UserPermissions } from '../../../api-v2/permissions/UserPermissions';
import { addSystem } from '../../address/testing/addSystem';
import { publish, subscribe } from '../../core/bus';
import type { SystemRecord } from '../../core/records';
import { mode } from '../../core/types';
import { state } from '../../state/state';
import { ConfigTree } from './ConfigTree';

const { accessLevelType, userPermissions } = KZWEB2;
const { fullAdmin, liveOnly, powerUser } = accessLevelType;

const node = document.createElement('div');
document.body.append(node);
// Set before the tree is made, which hides itself in other modes and draws nothing while hidden.
state.modes.main = mode.configuration;
new ConfigTree({ node });

const wanted = vi.fn();
subscribe('loadConfigPage', wanted);

const row = (name: string) => page.getByRole('treeitem', { name, exact: true });
/** Each row with its level before its name. */
const listed = () =>
  page
    .getByRole('treeitem')
    .elements()
    .map((element) => `${element.ariaLevel} ${element.querySelector('.label')?.textContent}`)
    .slice(3);

/**
 * Gives a system its rights by replacing both its permissions and its group. The tree isn't told
 * of this, so a topic has to be published afterwards.
 */
function allow(
  { server }: SystemRecord,
  level: number,
  { isListed = true, canManageUsers = false } = {},
): void {
  const config = new ConfigUserPermissions(false, isListed);
  server.passthroughPermissions = new UserPermissions(undefined, undefined, config, level);
  const permissions = canManageUsers ? [userPermissions.configPermissions.userAdmin] : [];
  server.passthroughGroup = new KZWEB2.UserGroup('', level, new KZWEB2.UserGroupPermissions(permissions));
}

/**
 * Each pair is a camera and the one it belongs to: [1, 1] is a camera of its own, [2, 1] a further
 * stream of camera 1. An empty host name makes the device a built-in one.
 */
const deviceOf = (id: number, name: string, hostName: string, cameras: readonly [id: number, of: number][]) =>
  new KZWEB2.DeviceConfig(
    id,
    name,
    hostName,
    ...([80, '', '', '', '', true, true] as const),
    cameras.map(([id, of]) => new KZWEB2.DeviceConfigCameraInfo(`${id}`, `${of}`, '', id === of)),
  );

test.each([
  ['who may administer nothing', fullAdmin, { isListed: false }, []],
  ['whose rights lie in pages that are not there', liveOnly, {}, ['2 System 5']],
  ['who may manage users', liveOnly, { canManageUsers: true }, ['2 System 5', '3 Users']],
  ['who may configure', powerUser, {}, ['2 System 5', '3 System', '3 IP Cameras']],
] as const)('somebody %s sees %o', async (_who, level, rights, expected) => {
  allow(addSystem('5', {}), level, rights);
  publish('serverLoaded', '5', true);
  // Polled, since the tree gathers topics and draws later.
  await expect.poll(listed).toEqual(expected);
});

test('cameras stand below their devices and streams, and a page stays marked while all records are read anew', async () => {
  const system = addSystem('5', { cameras: [1, 2, 3, 4, 5] });
  allow(system, fullAdmin);
  const [, , , , disabled] = system.cameras;
  Object.assign(disabled ?? {}, { disabled: true });
  // Makes new records at each call, so a mark that held on to the objects would be lost. Two
  // cameras get no row: 5 is disabled, and 9 is unknown to the system.
  const readDevices = () => [
    deviceOf(7, 'B', '10.0.0.7', [
      [1, 1],
      [2, 1],
      [5, 5],
    ]),
    deviceOf(8, 'A', '10.0.0.8', [
      [3, 3],
      [9, 9],
    ]),
    deviceOf(9, 'Board', '', [[4, 4]]),
  ];
  system.devices = readDevices();
  publish('deviceListRetrieved', system.devices, system.server);
  await expect.element(row('IP Cameras')).toHaveAttribute('aria-expanded', 'false'); // before the devices, it has nothing to open
  // Opens the row, which starts closed; before that, its cameras can't be clicked.
  await row('IP Cameras').dblClick();
  await row('Camera 2').click();
  expect(wanted).toHaveBeenLastCalledWith('pageSystemCameraSettings', '5', [
    system.devices[0],
    system.cameras[1],
  ]);

  system.devices = readDevices();
  publish('deviceListRetrieved', system.devices, system.server);
  // Device A comes before B, so Camera 3 is first. Camera 2 is a stream of Camera 1 and stands one
  // level deeper. Camera 4 sits on the built-in board, below the closed System row.
  const cameras = ['4 Camera 3', '4 Camera 1', '5 Camera 2'];
  await expect.poll(listed).toEqual(['2 System 5', '3 System', '3 IP Cameras', ...cameras]);
  await expect.element(row('Camera 2')).toHaveAttribute('aria-selected', 'true');

  // Leaves device A alone, so the marked row goes along with its device.
  system.devices = readDevices().slice(1, 2);
  publish('deviceListRetrieved', system.devices, system.server);
  await expect.poll(listed).toEqual(['2 System 5', '3 System', '3 IP Cameras', '4 Camera 3']);
});
