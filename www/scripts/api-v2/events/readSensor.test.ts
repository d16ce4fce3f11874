import { expect, test } from 'vitest';
import { securityIntegrationsSensorState } from '../head/securityIntegrationsTypes';
import { needed } from '../request/reading';
import { Server } from '../Server';
import { Service } from '../Service';
import { readSensor, sensorRecord } from './readSensor';
import { SecurityIntegrationsDevice } from './SecurityIntegrationsDevice';

const { doorOpen, readerAccessDenied, stateError } = securityIntegrationsSensorState;

const read = (sent: object) =>
  readSensor(
    needed(sensorRecord)({ sensorId: 3, ...sent }),
    new SecurityIntegrationsDevice(new Server(new Service(), 'Warehouse', '12'), 1),
  );

test.each([
  { status: [doorOpen], states: [doorOpen] },
  { status: [`${doorOpen}`], states: [doorOpen] },
  { status: [null, doorOpen], states: [stateError, doorOpen] },
  { status: { open: true }, states: [stateError] },
  { status: null, states: [] },
])('a door that sends $status does not pass for a closed one', ({ status, states }) => {
  expect(read({ status }).status).toEqual(states);
});

test('who was turned away has not been let in, and what a device tells besides stays', () => {
  const denied = { status: [readerAccessDenied], statusMessage: 'Card 40117', statusDuration: 5, lane: 2 };
  const persistedStatus = [denied, { ...denied, status: [{}] }];
  expect(read({ persistedStatus }).persistedStatus).toEqual([{ ...denied, statusTimestamp: null }]);
});
