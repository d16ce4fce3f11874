import { expect, test } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import * as KZWEB2 from '../../api-v2';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import SystemAlertsActions from '../actions/SystemAlertsActions';
import SystemAlertsStore from './SystemAlertsStore';

test('a web service has one alert, with the latest error of itself and of each recorder, while it is in use', () => {
  const [service, other] = [addService('http://gate.example'), addService('http://mill.example')];
  const [first, second] = [new KZWEB2.Server(service, 'Gate', '1'), new KZWEB2.Server(service, 'Mill', '12')];
  const errors = [
    { service, description: 'old' },
    { service, server: first, description: 'old' },
    { service, server: second, description: 'cameras' },
    { service: other, description: 'version' },
    { service, description: 'servers' },
    { service, server: first, description: 'views' },
  ];
  for (const error of errors) SystemAlertsActions.addConfigAlert(error);
  expect(SystemAlertsStore.getNumberOfAlerts()).toBe(2);
  expect(SystemAlertsStore.getConfigAlerts()[0]?.errors).toEqual([
    { server: second, description: 'cameras' },
    { server: undefined, description: 'servers' },
    { server: first, description: 'views' },
  ]);

  ServerActions.disableServer(first);
  expect(SystemAlertsStore.getConfigAlerts()[0]?.errors).toEqual([
    { server: second, description: 'cameras' },
    { server: undefined, description: 'servers' },
  ]);
  ServiceActions.disableService(service);
  expect(SystemAlertsStore.getConfigAlerts().map((alert) => alert.service)).toEqual([other]);
});
