import { expect, test } from 'vitest';
import { accountTypes } from '../head/permissionTables';
import { User } from './User';

const { local, ldap } = accountTypes;

test.each([
  { title: 'a directory account', accountType: ldap, sent: false, fields: { isOrphaned: false } },
  { title: 'a directory account without the flag', accountType: ldap, sent: undefined, fields: {} },
  { title: 'a local account', accountType: local, sent: true, fields: {} },
])('$title sent as orphaned: $sent holds $fields', ({ accountType, sent, fields }) => {
  const user = new User(null, 'operator', 'Operators', accountType, sent);
  expect({ ...user }).toStrictEqual({
    server: null,
    username: 'operator',
    groupName: 'Operators',
    accountType,
    isManaged: false,
    ...fields,
  });
});
