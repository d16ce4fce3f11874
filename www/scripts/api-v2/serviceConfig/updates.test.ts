/*
 * Takes updates through their whole course against a demo web service: found, downloaded, applied,
 * and refused where that must happen. The tests begin with `startUpdate`, which finds one
 * available update, and then steer the demo's download and restart to bring about the state they
 * look at.
 */
import { expect, test } from 'vitest';
import { startAdministration } from '../../../../test/browser/administrator';
import { answerOf, resultsOf } from '../../../../test/browser/answerOf';
import * as KZWEB2 from '..';

const { ResponseStatus, urls } = KZWEB2;

const { notStarted, downloading, completed, error } = KZWEB2.downloadUpdateStatusTypes;

async function startUpdate() {
  const administration = await startAdministration({ version: '24.09.1.0', availableVersion: '24.10.0.0' });
  const { config } = administration;
  // The outer brackets take the only result of the call, the inner ones the first update of that
  // list.
  const [[update]] = await resultsOf<[[KZWEB2.ServiceUpdate]]>((callback) =>
    config.checkForUpdates(callback),
  );
  const askStatus = async () => {
    const [status] = await resultsOf<[KZWEB2.ServiceUpdateDownloadStatus]>((callback) =>
      update.downloadUpdateStatus(callback, config.authToken),
    );
    return status;
  };
  return { ...administration, update, askStatus };
}

test('an update is downloaded and installed, and the web service comes back with its version', async () => {
  const { demo, service, config, update, askStatus } = await startUpdate();
  // A download of this length outlasts the next steps, so the status is sure to be `downloading`
  // when it is asked. The shorter time set further down then lets it complete.
  await demo.setMaintenance({ downloadTime: 60_000, restartTime: 50 });
  Object.assign(config, { restartPollingInterval: 20, restartPollingConfirmationsRequired: 2 });
  expect(update).toMatchObject({ service, version: '24.10.0.0', recommended: true });
  // Asked before the update on purpose: the service keeps the version it has once been told, so
  // the last line of this test fails unless `applyUpdate` renews it.
  expect(await resultsOf((callback) => service.version(callback))).toContain('24.09.1.0');
  expect((await askStatus()).status).toBe(notStarted);

  await resultsOf((callback) => update.downloadUpdate(callback, config.authToken));
  const begun = await askStatus();
  expect(begun).toMatchObject({ status: downloading, totalFileSize: update.totalFileSize, update });
  await demo.setMaintenance({ downloadTime: 1 });
  expect(await askStatus()).toMatchObject({ status: completed, currentFileSize: update.totalFileSize });

  // `answerOf` gives the response status as well, in front of the results that `resultsOf` gives
  // alone.
  const answer = await answerOf((callback) => update.applyUpdate(callback, config.authToken));
  expect(answer).toEqual([new ResponseStatus(true), service, true]);
  expect(await resultsOf((callback) => service.version(callback))).toContain('24.10.0.0');
});

test('an update that could not be downloaded is not installed', async () => {
  const { demo, config, update, askStatus } = await startUpdate();
  await demo.setMaintenance({ downloadTime: 50, failsDownloads: true });
  await resultsOf((callback) => update.downloadUpdate(callback, config.authToken));
  // The order to download succeeds even though the download fails later, so the failure has to be
  // waited for in the status.
  await expect.poll(askStatus).toMatchObject({ status: error });
  const [status] = await answerOf((callback) => update.applyUpdate(callback, config.authToken));
  expect(status).toEqual(new ResponseStatus(false, 'The update has not been downloaded.'));
});

test('a web service on another site is told by GET alone', async () => {
  const { demo, service, config, update } = await startUpdate();
  // With this the service counts as one on another site, and `order` refuses POST before it sends
  // anything.
  service.ignoreXss = false;
  await demo.forgetRequests();
  const refusal = 'This call can not be performed via POST in XSS situations.';
  for (const order of ['downloadUpdate', 'applyUpdate'] as const) {
    const answer = await answerOf((callback) => update[order](callback, config.authToken));
    expect(answer).toEqual([new ResponseStatus(false, refusal)]);
  }
  expect(await demo.requests(urls.service)).toEqual([]);
  await resultsOf((callback) => update.downloadUpdate(callback, config.authToken, true));
  // The lengths of the lists must agree too, so this also proves that there was a single request.
  expect(await demo.requests(urls.service)).toMatchObject([{ method: 'GET' }]);
});

test('without news, and with entries of any kind, the list of updates is one', async () => {
  const { demo, config } = await startUpdate();
  const check = () => resultsOf<[KZWEB2.ServiceUpdate[]]>((callback) => config.checkForUpdates(callback));
  // The answers are used up in this order: the first has no list at all, the second an entry with
  // little more than a version. Its type is written in lower case, which doesn't count as
  // recommended.
  await demo.answer(
    urls.service,
    { body: { success: true } },
    { body: { update_info: [{ version: '25.1.0.0', update_type: 'recommended' }] } },
  );
  expect(await check()).toEqual([[]]);
  expect(await check()).toEqual([[new KZWEB2.ServiceUpdate(config.service, '25.1.0.0')]]);
});
