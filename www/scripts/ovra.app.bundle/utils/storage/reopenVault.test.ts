/*
 * Checks that passwords come back when the vault rejects reading at the start and answers after a
 * later pause. The first test goes through three runs over the same local storage: one fills it,
 * one starts with the vault locked and changes things meanwhile, and the last shows what was
 * really saved. The second test follows a demo recorder from a missing password to its log-in.
 * Both replace readAll in the shell of the fake phone, which has to happen before the start that
 * is to fail.
 */
import { expect, onTestFinished, test } from 'vitest';
import { nextTurn } from '../../../../../test/browser/connectedSite';
import { startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { operator } from '../../../../../test/browser/operator';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import ApplicationActions from '../../actions/ApplicationActions';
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

/** After the late code is there that waits for it. */
async function comeBack() {
  // Whoever listens for the return has to be there before it comes. reopenVault ignores the call
  // with true and tries the vault at the one with false.
  await import('./reopenVault');
  await nextTurn();
  ApplicationActions.setRunState(true);
  ApplicationActions.setRunState(false);
}

test('a vault that could not be opened at the start gives its passwords after a pause, and takes what is new', async () => {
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
  for (const name of ['depot', 'mill', 'gone']) add(name);
  ServerActions.loadStorageData({ servers: [login('depot/1/', true), login('depot/2/', true)] });
  // The next run reads the vault, so the writes have to be through before this one closes.
  await credentials.settled();
  close();

  const unlock = lockVault(phone);
  close = await start();
  expect(getPasswords()).toEqual(['', '', '']);
  // Deleted while its password is out of reach, the third service must not return with the vault.
  stateContainer.dispatch(deleteWebService(getWebServices()[2]?.slug ?? ''));
  add('canteen');
  // This is what a run without passwords knows: no credentials, and depot/2/ now switched off. At
  // the end, that change and the old password have to stand together.
  ServerActions.loadStorageData({
    servers: [
      { serverKey: 'depot/1/', enabled: true },
      { serverKey: 'depot/2/', enabled: false },
    ],
  });

  // Still locked, the vault fails this attempt too, and is left to be tried at the next return.
  // The canteen shows its password, since it was given during this run.
  await comeBack();
  expect(getPasswords()).toEqual(['', '', 'canteen sesame']);
  unlock();
  await comeBack();
  const names = ['depot', 'mill', 'canteen'];
  await expect.poll(getPasswords).toEqual(names.map((name) => `${name} sesame`));
  await credentials.settled();
  close();

  // One more start, with the vault working, shows that the passwords were saved and not just held
  // in memory.
  close = await start();
  onTestFinished(close);
  expect(getPasswords()).toEqual(names.map((name) => `${name} sesame`));
  expect(ServerStore.toExportData(true).servers).toEqual([login('depot/1/', true), login('depot/2/', false)]);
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
  expect(credentials.isLocked).toBe(true);
  await comeBack();
  for (const isPaused of [true, false]) ApplicationActions.setRunState(isPaused); // before the vault has answered
  await expect.poll(() => ServerStore.getServers().map(isLoggedIn)).toEqual([true]);
  // Two reads at the start and one at the first return. The second return finds that attempt under
  // way and adds none.
  expect(reads).toBe(3);
});
