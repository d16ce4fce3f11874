import { expect, test } from 'vitest';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { getAvailableLoginTypes, getLoginType } from './LoginUtils';

const { notSet, none, auto, serviceDefault, explicit } = ServerLoginTypes;

test.each([
  { canAutoLogin: true, loginRequired: false, defaults: false, offered: ['Auto', 'Passthrough', 'Manual'] },
  { canAutoLogin: false, loginRequired: true, defaults: true, offered: ['Service Default', 'Manual'] },
  { canAutoLogin: true, loginRequired: false, defaults: undefined, offered: [] },
])('the ways to log in are offered in their order: $offered', ({ defaults, offered, ...server }) => {
  const settings = defaults === undefined ? undefined : { useDefaultCredentials: defaults };
  expect(getAvailableLoginTypes(server, settings).map(({ display }) => display)).toEqual(offered);
});

test.each([
  { stored: none, inForce: none },
  { stored: auto, inForce: explicit },
  { stored: serviceDefault, inForce: explicit },
  { stored: notSet, inForce: explicit },
  { stored: undefined, inForce: explicit },
])('of a stored $stored, $inForce is in force where only passthrough is on offer', ({ stored, inForce }) => {
  const offered = getAvailableLoginTypes(
    { canAutoLogin: false, loginRequired: false },
    { useDefaultCredentials: false },
  );
  const userData = stored === undefined ? undefined : { loginType: stored };
  expect(getLoginType(userData, offered)).toBe(inForce);
});
