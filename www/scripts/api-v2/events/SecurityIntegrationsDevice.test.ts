/*
 * Tests how a device judges its log-in, what an action reports without one, and how long a granted
 * log-in holds when its expiry is already past. The first two set the device's fields directly,
 * while the last goes through `login` against a demo web service with a prepared answer.
 */
import { expect, test } from 'vitest';
import { answerOf, refusal } from '../../../../test/browser/answerOf';
import { startDepot } from '../../../../test/browser/depot';
import { securityIntegrationsAuthType } from '../head/securityIntegrationsTypes';
import { urls } from '../head/urls';
import { Server } from '../Server';
import { Service } from '../Service';
import {
  SecurityIntegrationsDevice,
  SecurityIntegrationsDeviceCredsAccessCode,
} from './SecurityIntegrationsDevice';
import { SecurityIntegrationsDeviceSensor } from './SecurityIntegrationsDeviceSensor';

const server = new Server(new Service('http://recorder.test'), 'Warehouse', '12');
const { none, userPass } = securityIntegrationsAuthType;
/**
 * Worked out once on loading, and far enough ahead to be still valid when the tests compare it
 * with the clock.
 */
const inAnHour = new Date(Date.now() + 3_600_000);

// The time of `new Date('?')` is NaN, and no comparison with NaN holds, so an unreadable expiry
// counts as expired.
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
  // The constructor takes no token or expiry, so they are assigned afterwards.
  const device = new SecurityIntegrationsDevice(server, 1);
  Object.assign(device, { authType, token, tokenExpiration: expiration });
  expect(device.isLoggedIn()).toBe(loggedIn);
});

test('without a log-in, an action counts as refused, and not as one that may have been carried out', async () => {
  // The token stays null, which with this type of log-in means not logged in.
  const device = Object.assign(new SecurityIntegrationsDevice(server, 1), { authType: userPass });
  const door = new SecurityIntegrationsDeviceSensor(device, 2);
  const [status] = await answerOf((callback) => door.performAction(callback, 1));
  expect(status).toEqual(refusal('Not logged in'));
});

test.each([
  { wanted: inAnHour, hours: 1 },
  { wanted: undefined, hours: 12 },
])(
  'a log-in until $wanted that has passed by our clock when it is granted holds for $hours hours',
  async ({ wanted, hours }) => {
    const { demo, depot } = await startDepot({ anyOrigin: true });
    // This expiry lies in the past for any sensible clock, so taking it as it stands would end the
    // log-in at once.
    const granted = { success: true, token: 'T-1', expiration: '2001-02-03T04:05:06Z' };
    await demo.answer(urls.securityIntegrationsDeviceLogin, { body: granted });
    const device = new SecurityIntegrationsDevice(depot, 1);
    const credentials = new SecurityIntegrationsDeviceCredsAccessCode('1234');
    await answerOf((callback) => device.login(callback, credentials, wanted));
    // The request takes some time, so slightly less than the full span is left; rounding to hours
    // absorbs that, as 3,599,000 ms still give 1.
    const left = Number(device.tokenExpiration) - Date.now();
    expect(Math.round(left / 3_600_000)).toBe(hours);
  },
);
