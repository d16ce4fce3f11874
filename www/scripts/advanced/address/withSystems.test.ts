/*
 * Follows the serial number that an address keeps for a system while the system behind the id
 * changes. The helpers build screens of system 1 and give servers a serial number, and the
 * previous result is passed on as the earlier address.
 */
import { expect, test } from 'vitest';
import { ServerDetailInfo } from '../../api-v2/server/ServerDetailInfo';
import { panelItem } from '../core/types';
import type { LiveScreen } from './Screen';
import { addSystem } from './testing/addSystem';
import { withSystems } from './withSystems';

/**
 * Cameras take the panels in their order: 5 and 6 stand in panels 0 and 1.
 */
const screenOf = (...cameras: number[]): LiveScreen => ({
  mode: 'live',
  sidebar: 'cameras',
  items: cameras.map((itemId, panel) => ({ panel, systemId: '1', itemId, kind: panelItem.camera })),
});

const addWithSerial = (id: string, serialNo: string) => {
  const { server } = addSystem(id, {});
  server.detailInfo = Object.assign(new ServerDetailInfo(), { serialNo });
  return server;
};

test('an address goes on naming its system where another one has got the id, until the user chooses something of that', () => {
  const server = addWithSerial('1', 'A');
  const written = withSystems(screenOf(5, 6));
  expect(written).toMatchObject({ systems: [{ id: '1', serial: 'A' }] });
  server.detailInfo = Object.assign(new ServerDetailInfo(), { serialNo: 'B' });
  // The items are the same as before, so "A" stays although the system now tells "B".
  const renewed = withSystems(screenOf(5, 6), written);
  expect(renewed).toEqual(written);
  expect(withSystems(renewed)).toEqual(written); // as after a reload
  // Panel 1 now has camera 7 instead of 6, which counts as a new choice and brings "B".
  expect(withSystems(screenOf(5, 7), renewed)).toMatchObject({ systems: [{ id: '1', serial: 'B' }] });
});

test('an address has no serial number that two systems tell', () => {
  addWithSerial('1', 'A');
  addWithSerial('2', 'A');
  expect(withSystems(screenOf(5))).toMatchObject({ systems: [] });
});
