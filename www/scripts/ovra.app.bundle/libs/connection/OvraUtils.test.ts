import { expect, onTestFinished, test, vi } from 'vitest';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import * as KZWEB2 from '../../../api-v2';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { goToAppStore, openInSystemBrowser } from '../device/UrlUtils';
import { OemContent } from '../OemContent';
import { appRequiresEula, isLoginRequired, isValidServerId, serviceRequiresAuth } from './OvraUtils';

const service = new KZWEB2.Service('http://recorder.test/');

const { notSet, none, auto, serviceDefault, explicit } = ServerLoginTypes;
const own = { username: 'operator', password: 'gate' };
const defaults = { useDefaultCredentials: true, defaultUsername: 'operator', defaultPassword: 'gate' };

test.each([
  { title: 'its own credentials', settings: { loginType: explicit, ...own }, isRequired: false },
  {
    title: 'no password of its own',
    settings: { loginType: explicit, ...own, password: '' },
    serviceSettings: defaults,
    isRequired: true,
  },
  {
    title: 'default credentials',
    settings: { loginType: serviceDefault },
    serviceSettings: defaults,
    isRequired: false,
  },
  {
    title: 'default credentials that are switched off',
    settings: { loginType: serviceDefault },
    serviceSettings: { ...defaults, useDefaultCredentials: false },
    isRequired: true,
  },
  {
    title: 'credentials that the web service lacks',
    settings: { loginType: auto, ...own },
    serviceSettings: defaults,
    isRequired: true,
  },
  {
    title: 'no choice but stored credentials',
    settings: { loginType: notSet },
    canAutoLogin: true,
    isRequired: false,
  },
  {
    title: 'no choice but default credentials',
    settings: { loginType: none },
    serviceSettings: defaults,
    isRequired: false,
  },
  { title: 'no choice and no credentials', settings: { loginType: none, ...own }, isRequired: true },
])(
  'that a recorder with $title waits for a log-in is $isRequired',
  ({ settings, serviceSettings, canAutoLogin = false, isRequired }) => {
    const server = new KZWEB2.Server(service, 'Gate', '1');
    server.canAutoLogin = canAutoLogin;
    const stored = { username: '', password: '', ...settings };
    const serviceStored = {
      useDefaultCredentials: false,
      defaultUsername: '',
      defaultPassword: '',
      ...serviceSettings,
    };
    expect(isLoginRequired(server, stored, serviceStored)).toBe(isRequired);
    expect(isLoginRequired(server, stored)).toBe(true);
    server.sessionId = '0x1f';
    expect(isLoginRequired(server, stored, serviceStored)).toBe(false);
  },
);

test('ids of recorders are decimal or hexadecimal', () => {
  const ids = ['1234', '-5', '0x1F', 'abc', '', '0x', '-', '0X1F', '12g', '1\n'];
  expect(ids.filter(isValidServerId)).toEqual(['1234', '-5', '0x1F', 'abc']);
});

test('a web service wants a log-in of its own only once it has named a kind', () => {
  const { unknown, none: noLogin, qdm } = KZWEB2.serviceAuthTypes;
  const requires = [unknown, noLogin, qdm].map((type) => {
    service.auth.type = type;
    return serviceRequiresAuth(service);
  });
  expect(requires).toEqual([false, false, true]);
});

test('the agreement must be accepted on a phone, where the brand has one', () => {
  const { eula } = OemContent;
  onTestFinished(() => {
    OemContent.eula = eula;
  });
  OemContent.eula = 'Be kind.';
  expect(appRequiresEula()).toBe(false);
  startFakePhone();
  expect(appRequiresEula()).toBe(true);
  OemContent.eula = '';
  expect(appRequiresEula()).toBe(false);
});

test('addresses are opened outside the application', () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  onTestFinished(() => open.mockRestore());
  openInSystemBrowser('https://docs.brinmoor.example/');
  expect(open).toHaveBeenCalledWith('https://docs.brinmoor.example/', '_blank', 'noopener');

  const { openedAddresses } = startFakePhone();
  openInSystemBrowser('tel:+441632960200');
  goToAppStore();
  expect(openedAddresses).toEqual(['tel:+441632960200', expect.stringContaining('android')]);
  expect(open).toHaveBeenCalledTimes(1);
});
