import { expect, onTestFinished, test } from 'vitest';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import ApplicationActions from '../../actions/ApplicationActions';
import ServerActions from '../../actions/ServerActions';
import { credentials } from '../../libs/device/credentials';
import { stateContainer } from '../../stores/container';
import { addWebService, deleteWebService } from '../../stores/container/service';
import ServerStore from '../../stores/ServerStore';
import { openStorage } from './openStorage';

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
  loginType: 'explicit',
  credentials: { username: 'guard', password: `${serverKey} sesame` },
});

test('a vault that could not be opened at the start gives its passwords after a pause, and takes what is new', async () => {
  localStorage.clear();
  onTestFinished(() => {
    forgetRun();
    localStorage.clear();
  });
  const phone = startFakePhone();
  const start = async () => {
    forgetRun();
    return openStorage();
  };
  let close = await start();
  for (const name of ['depot', 'mill', 'gone']) add(name);
  ServerActions.loadStorageData({ servers: [login('depot/1/', true), login('depot/2/', true)] });
  await credentials.settled();
  close();

  const working = phone.shell.credentials;
  phone.shell.credentials = working && { ...working, readAll: () => Promise.reject(new Error('locked')) };
  close = await start();
  expect(getPasswords()).toEqual(['', '', '']);
  stateContainer.dispatch(deleteWebService(getWebServices()[2]?.slug ?? ''));
  add('canteen');
  const { userData } = ServerStore.getState();
  expect(userData['depot/1/']).toMatchObject({ enabled: true, password: '' });

  const comeBack = () => {
    ApplicationActions.setRunState(true);
    ApplicationActions.setRunState(false);
  };
  comeBack();
  phone.shell.credentials = working;
  const names = ['depot', 'mill', 'canteen'];
  await expect
    .poll(() => {
      if (credentials.isLocked) comeBack();
      return getPasswords();
    })
    .toEqual(names.map((name) => `${name} sesame`));
  await credentials.settled();
  close();

  close = await start();
  onTestFinished(close);
  expect(getPasswords()).toEqual(names.map((name) => `${name} sesame`));
  expect(ServerStore.toExportData(true).servers).toEqual([login('depot/1/', true), login('depot/2/', true)]);
});
