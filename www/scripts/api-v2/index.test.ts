/*
 * Guards the exported names that outside pages rely on, at three levels of the namespace, against
 * being dropped as unused.
 */
import { expect, test } from 'vitest';
import * as KZWEB2 from '.';

const { util } = KZWEB2;

/** Names that nothing else in this project uses, so that nothing else would miss them. */
test.each([
  { place: 'KZWEB2', members: KZWEB2, names: ['Logging', 'LogItem', 'logger'] },
  {
    place: 'KZWEB2.util',
    members: util,
    names: ['generateStreamId', 'getErrorCode', 'getErrorText', 'updateRequestForXss'],
  },
  {
    place: 'KZWEB2.util.internal',
    members: util.internal,
    names: [
      'ajax',
      'corsSupported',
      'mapLegacyPermissions',
      'notifyOnServiceRestart',
      'parseRtspIpAddress',
      'processServerDetails',
      'processServerPermissions',
      'updateRequestForXss',
    ],
  },
])('$place offers what pages around the library use', ({ members, names }) => {
  // Further members are allowed; only a missing name fails. Types can't be listed, since they
  // leave no key at run time.
  expect(Object.keys(members)).toEqual(expect.arrayContaining(names));
});
