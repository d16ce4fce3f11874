import { expect, test } from 'vitest';
import { securityIntegrationsAuthType } from '../head/securityIntegrationsTypes';
import { Server } from '../Server';
import { Service } from '../Service';
import { SecurityIntegrationsDevice } from './SecurityIntegrationsDevice';

const server = new Server(new Service('http://recorder.test'), 'Warehouse', '12');
const { none, userPass } = securityIntegrationsAuthType;
const inAnHour = new Date(Date.now() + 3_600_000);

test.each([
  { title: 'a device that needs no log-in', authType: none, token: null, expiration: null, loggedIn: true },
  { title: 'no token', authType: userPass, token: null, expiration: inAnHour, loggedIn: false },
  { title: 'a valid token', authType: userPass, token: 'T-1', expiration: inAnHour, loggedIn: true },
  { title: 'an old token', authType: userPass, token: 'T-1', expiration: new Date(0), loggedIn: false },
  {
    title: 'an unreadable expiry',
    authType: userPass,
    token: 'T-1',
    expiration: new Date('?'),
    loggedIn: false,
  },
  { title: 'no expiry', authType: userPass, token: 'T-1', expiration: null, loggedIn: false },
])('with $title, being logged in is $loggedIn', ({ authType, token, expiration, loggedIn }) => {
  const device = new SecurityIntegrationsDevice(server, 1);
  Object.assign(device, { authType, token, tokenExpiration: expiration });
  expect(device.isLoggedIn()).toBe(loggedIn);
});
