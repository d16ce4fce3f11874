import { expect, test } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import * as KZWEB2 from '../../api-v2';
import ServiceActions from '../actions/ServiceActions';
import SystemAlertsActions from '../actions/SystemAlertsActions';
import SystemAlertsStore from './SystemAlertsStore';

test('a web service has one alert, with the latest error of itself and of each recorder, while it is in use', () => {
  const [service, other] = [addService('http://gate.example'), addService('http://mill.example')];
  const [first, second] = ['1', '12'].map((id) => new KZWEB2.Server(service, `Recorder ${id}`, id));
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

  ServiceActions.disableService(service);
  expect(SystemAlertsStore.getConfigAlerts().map((alert) => alert.service)).toEqual([other]);
});
