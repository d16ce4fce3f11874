/*
 * Follows the start of the application through the store: what it waits for, how its progress is
 * counted, and what a reset undoes. Actions move it on, and the getters show where it stands.
 */
import { beforeEach, expect, test } from 'vitest';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import StartupActions from '../actions/StartupActions';
import StartupStore from './StartupStore';

/**
 * The total begins with 1, so this never divides by zero before steps are added.
 */
const progress = () => StartupStore.getCurrentStep() / StartupStore.getTotalSteps();

beforeEach(() => ApplicationActions.resetAllData());

test.each([
  { what: 'chosen', settleLanguage: () => ApplicationActions.setPreferredLanguage('fr') },
  { what: 'restored', settleLanguage: () => ApplicationActions.applyRestoreData({}) },
])('the start begins once the language is $what, too', ({ settleLanguage }) => {
  StartupActions.beginStartup();
  // Beginning isn't enough, as `isStarted` also needs the language to be settled.
  expect(StartupStore.isStarted()).toBe(false);
  settleLanguage();
  expect(StartupStore.isStarted()).toBe(true);
});

test('the progress is full only when the start is complete, and a reset begins anew', () => {
  const server = new KZWEB2.Server(new KZWEB2.Service('http://127.0.0.1'), '1', 'North Gate');
  expect(progress()).toBe(0);
  StartupActions.addSteps(2);
  StartupActions.incrementCurrentStep();
  StartupActions.incrementCurrentStep();
  StartupActions.updateDescription('Retrieving Tours');
  // Two steps added to the initial 1 make 3, of which 2 are done.
  expect(progress()).toBeCloseTo(2 / 3);

  StartupActions.completeStartup();
  StartupActions.serverStartupComplete(server);
  // Recorders are appended on each report, so a repeated one is listed twice.
  StartupActions.serverStartupComplete(server);
  expect(progress()).toBe(1);
  expect(StartupStore.getCurrentDescription()).toBe('Startup Complete');
  expect(StartupStore.getCompletedServers()).toEqual([server, server]);

  ApplicationActions.resetAllData();
  expect(StartupStore.isComplete()).toBe(false);
  expect(progress()).toBe(0);
});
