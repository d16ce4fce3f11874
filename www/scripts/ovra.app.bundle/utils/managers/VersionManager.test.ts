/*
 * Runs a real `VersionManager` against the real stores on a fake clock, with `fetch` or the
 * service action replaced. A change of the stores makes the manager look for missing update data;
 * moving the clock then fires its three-second delay, its one-minute retry limit or its daily
 * renewal. The tests count the requests that result.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../../api-v2';
import ServiceActions from '../../actions/ServiceActions';
import { OemContent } from '../../libs/OemContent';
import { stateContainer } from '../../stores/container';
import ServiceStore from '../../stores/ServiceStore';
import SystemAlertsStore from '../../stores/SystemAlertsStore';
import { resetAllData } from '../storage/container';
import { VersionManager } from './VersionManager';

/** Gives the web service an update record without the latest version, and changes the store. */
const changeRecord = (service: KZWEB2.Service) =>
  ServiceActions.canUpdateDirectRequestDetermined({ service, canDirectRequest: true });

/** Milliseconds. */
const DAY = 24 * 3_600_000;

let manager: VersionManager;

beforeEach(() => {
  // The clock must be faked before the manager exists, because its daily interval starts with its
  // construction. The returned function runs after each test, and stops the manager while the fake
  // timers are still in place.
  vi.useFakeTimers();
  manager = new VersionManager();
  return () => {
    manager.cleanup();
    vi.useRealTimers();
    vi.restoreAllMocks();
    stateContainer.dispatch(resetAllData());
  };
});

test('the latest version is asked for once at a time, and a minute after a failure at the earliest', async () => {
  const request = vi.spyOn(window, 'fetch').mockRejectedValue(new Error('offline'));
  const service = addService('https://gate.example');
  // A web service without an update record is passed over, so adding one asks for nothing yet.
  expect(request).not.toHaveBeenCalled();

  changeRecord(service);
  changeRecord(service);
  await vi.advanceTimersByTimeAsync(59_000);
  // The request failed at about 0 ms, so the next may start at 60,000. This change at 59,000 is
  // turned away, as the second one above was while the request was under way. The change after
  // 1000 more is let through.
  changeRecord(service);
  expect(request.mock.calls).toMatchObject([[OemContent.url.update, {}]]);

  request.mockResolvedValue(new Response('25.3.0.0'));
  await vi.advanceTimersByTimeAsync(1000);
  changeRecord(service);
  await expect.poll(() => ServiceStore.getUpdateInfo(service)?.version).toBeDefined();
  expect(request).toHaveBeenCalledTimes(2);
});

test('each web service that is in use after three seconds is asked for its update page, once', async () => {
  const ask = vi.spyOn(ServiceActions, 'determineCanUpdateDirectRequest').mockReturnValue(undefined as never);
  const [gate, yard] = [addService('https://gate.example'), addService('https://yard.example')];
  vi.spyOn(window, 'fetch').mockRejectedValue(new Error('offline'));
  ServiceActions.kzFileInfoRetrieved(new KZWEB2.ServiceVersion(24, 9));
  await vi.advanceTimersByTimeAsync(2999);
  // Its timer is due one millisecond later and still fires, but looks again whether the service is
  // enabled. So only the other one is asked.
  ServiceActions.disableService(yard);
  expect(ask).not.toHaveBeenCalled();

  await vi.advanceTimersByTimeAsync(60_000);
  expect(ask.mock.calls).toEqual([[gate]]);
});

test('a page that runs for days hears of a newer version, and leaves a web service alone that is off', async () => {
  const { service } = connectRecorder().server;
  const request = vi.spyOn(window, 'fetch');
  request.mockResolvedValue(Response.json({ version: '25.1.0.0', availableVersion: '25.3.0.0' }));
  await vi.advanceTimersByTimeAsync(DAY);
  await expect.poll(SystemAlertsStore.getOutOfDateWebServiceAlerts).toHaveLength(1);

  // Forgets the calls of the first day but keeps the answer, so the count below covers the second
  // day alone.
  request.mockClear();
  ServiceActions.disableService(service);
  await vi.advanceTimersByTimeAsync(DAY);
  expect(request).not.toHaveBeenCalled();
});

test('a manager that has been cleaned up asks nobody any more', async () => {
  const ask = vi.spyOn(ServiceActions, 'determineCanUpdateDirectRequest').mockReturnValue(undefined as never);
  vi.spyOn(window, 'fetch').mockRejectedValue(new Error('offline'));
  addService('https://gate.example');
  ServiceActions.kzFileInfoRetrieved(new KZWEB2.ServiceVersion(24, 9));
  // The three-second timer is already pending here, and must be cleared with the rest. The
  // teardown calls `cleanup` once more, so it has to bear being repeated.
  manager.cleanup();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(ask).not.toHaveBeenCalled();
});
