/*
 * Proves that passwords missing from the stores, because the vault was closed at the start, arrive
 * once it opens, and that nothing done meanwhile is lost. Both tests swap the fake phone's
 * `shell.credentials` for a copy whose `readAll` fails, and then poll the stores, since the vault
 * is tried again without any call from the test. The first goes through several runs and ends with
 * one that reads everything back; the second runs the application against a demo recorder.
 */
import { expect, onTestFinished, test } from 'vitest';
import { startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { operator } from '../../../../../test/browser/operator';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import ServerActions from '../../actions/ServerActions';
import type { FakePhone } from '../../host/fake/FakePhone';
import { credentials } from '../../libs/device/credentials';
import { isLoggedIn } from '../../stores/aggregators/Server';
import { stateContainer } from '../../stores/container';
import { addWebService, deleteWebService } from '../../stores/container/service';
import ServerStore from '../../stores/ServerStore';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { openStorage } from './openStorage';

/** Lets the protected storage fail from now on. The returned function ends that. */
function lockVault({ shell }: FakePhone): () => void {
  const { credentials: working } = shell;
  // Only `readAll` is replaced in the copy, so the vault can't be read while everything else
  // copied from the working one stays as it was.
  shell.credentials = working && { ...working, readAll: () => Promise.reject(new Error('locked')) };
  return () => {
    shell.credentials = working;
  };
}

const add = (name: string) =>
  stateContainer.dispatch(
    addWebService({
      name,
      url: `http://${name}.example/`,
      authType: 'none',
      passthrough: false,
      username: 'guard',
      password: `${name} sesame`,
    }),
  );
const getWebServices = () => stateContainer.getState().service.services;
const getPasswords = () => getWebServices().map(({ serverDefaults }) => serverDefaults.password);
const login = (serverKey: string, enabled: boolean) => ({
  serverKey,
  enabled,
  credentials: { username: 'guard', password: `${serverKey} sesame` },
});

test('a vault that could not be opened at the start gives its passwords as soon as it opens, and takes what is new', async () => {
  localStorage.clear();
  onTestFinished(() => {
    forgetRun();
    localStorage.clear();
  });
  const phone = startFakePhone();
  const start = async () => {
    await credentials.preserveDuring(async () => forgetRun());
    return openStorage();
  };
  let close = await start();
  // The service 'gone' is there to be deleted while the vault is closed; the other two must get
  // their passwords back.
  for (const name of ['depot', 'mill', 'gone']) add(name);
  ServerActions.loadStorageData({ servers: [login('depot/1/', true), login('depot/2/', true)] });
  await credentials.settled();
  close();

  const unlock = lockVault(phone);
  close = await start();
  // The services come back from local storage, which has only references to their passwords. With
  // the vault closed, each reference resolves to an empty text.
  expect(getPasswords()).toEqual(['', '', '']);
  stateContainer.dispatch(deleteWebService(getWebServices()[2]?.slug ?? ''));
  // A second run with the vault closed: the deletion must have been stored, and that write must
  // not have cost the other two their references.
  close();
  close = await start();
  expect(getPasswords()).toEqual(['', '']);
  add('canteen');
  const typed = { username: 'ann', password: 'typed' };
  // One recorder gets a new login and the other is merely switched off, so a typed password has to
  // be told from a missing one.
  ServerActions.loadStorageData({
    servers: [
      { serverKey: 'depot/1/', enabled: true, credentials: typed },
      { serverKey: 'depot/2/', enabled: false },
    ],
  });

  expect(getPasswords()).toEqual(['', '', 'canteen sesame']);
  unlock();
  const names = ['depot', 'mill', 'canteen'];
  await expect.poll(getPasswords).toEqual(names.map((name) => `${name} sesame`));
  // The new password must have reached the vault before the run ends, or the next start could not
  // read it.
  await credentials.settled();
  close();

  close = await start();
  onTestFinished(close);
  expect(getPasswords()).toEqual(names.map((name) => `${name} sesame`));
  // For depot/1/ the typed login beats the stored one; depot/2/ stays switched off, yet has its
  // old password again.
  expect(ServerStore.toExportData(true).servers).toEqual([
    { ...login('depot/1/', true), credentials: typed },
    login('depot/2/', false),
  ]);
});

test('a recorder is logged in to as soon as the vault gives its password', async () => {
  const phone = startFakePhone();
  const demo = await startDemo({ recorders: ['northGate'] });
  let reads = 0;
  const { credentials: working } = phone.shell;
  const readAll = async () => {
    reads += 1;
    if (reads === 2) throw new Error('locked'); // at the start, after the documents have been written
    return working?.readAll() ?? {};
  };
  phone.shell.credentials = working && { ...working, readAll };
  const { explicit } = ServerLoginTypes;
  const recorder = { ...login('web1/1/', true), loginType: explicit, credentials: operator };
  await startApplication({ ...withServices({ url: demo.url }), servers: { servers: [recorder] } });
  await expect.poll(ServerStore.getServers).toHaveLength(1);
  await expect.poll(() => ServerStore.getServers().map(isLoggedIn)).toEqual([true]);
  // The read before the documents were written, the one that failed, and the one that succeeded.
  expect(reads).toBe(3);
});
