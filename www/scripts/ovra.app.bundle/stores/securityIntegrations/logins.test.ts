/*
 * Reads stored log-ins and writes them back, to show which entries survive.
 */
import { expect, test } from 'vitest';
import { readStoredLogins, toStoredLogins } from './logins';

/**
 * A day ahead, in the form that writing uses, so the round trip gives back the same text.
 */
const expiration = new Date(Date.now() + 86_400_000).toISOString();
const login = (id: number | string, members: object = {}, credentials: object = {}) => ({
  serverKey: 'k3/1/',
  device: id,
  sensors: [7, '8'],
  credentials: { username: 'ann', token: `token ${id}`, expiration, ...credentials },
  ...members,
});

test('damaged and expired log-ins are left out, and the others stay as they were written', () => {
  const whole = [login(1), login('2', {}, { username: '' })];
  // An expiration of 'soon' parses to NaN, which is never later than now, so it counts as expired.
  const damaged = [
    null,
    'text',
    {},
    login(3, { credentials: null }),
    login(4, { device: undefined }),
    login(5, {}, { token: { credential: 'lost' } }),
    login(6, {}, { expiration: undefined }),
    login(7, {}, { expiration: 'soon' }),
    login(8, {}, { expiration: new Date(Date.now() - 1000).toISOString() }),
  ];
  const read = readStoredLogins({ credentials: [whole[0], ...damaged, whole[1]] });
  // These entries name no user, so writing adds an undefined `userToken`, which `toEqual` ignores.
  expect(toStoredLogins(read)).toEqual({ credentials: whole });
  expect(readStoredLogins({ credentials: 5 })).toEqual([]);
});
