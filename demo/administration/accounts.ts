import { credStatus } from '../../www/scripts/api-v2/head/credStatus';
import { readWholeNumber } from '../readWholeNumber';
import type { Recorder, UserGroup } from '../site/records';

/** How the web service deals with a recorder, with the names that clients and server lists have for it. */
export type Dealings = {
  /** In seconds. */
  timeout: number;
  /** Whether everyone may use the recorder through the account of `user`. */
  passthrough: boolean;
  user: string;
  password: string;
  /** Whether the web service has an account of its own there. */
  powerUser: boolean;
  powerUserUsername: string;
  powerUserPassword: string;
};

export function readDealings(data: URLSearchParams): Dealings {
  const text = (name: string) => data.get(name) ?? '';
  return {
    timeout: readWholeNumber(text('timeout')),
    passthrough: text('passthrough') === 'true',
    user: text('user'),
    password: text('password'),
    powerUser: text('powerUser') === 'true',
    powerUserUsername: text('powerUserUsername'),
    powerUserPassword: text('powerUserPassword'),
  };
}

/** What everyone may do on a recorder that has been reached: as much as the passthrough account, if that is valid. */
export function passthroughGroup(
  { users, userGroups }: Recorder,
  { passthrough, user, password }: Dealings,
): UserGroup | undefined {
  const account = users.find((known) => known.name === user && known.password === password);
  return passthrough && account ? userGroups.find(({ name }) => name === account.groupName) : undefined;
}

/** What became of both accounts. One on a recorder that can't be reached is no valid one. */
export function accountStatus(dealings: Dealings, recorder: Recorder | undefined) {
  const check = (isThere: boolean, name: string, password: string) => {
    if (!isThere) return credStatus.notPresent;
    const isValid = recorder?.users.some((user) => user.name === name && user.password === password);
    return isValid ? credStatus.valid : credStatus.invalid;
  };
  return {
    passthrough: check(dealings.passthrough, dealings.user, dealings.password),
    powerUser: check(dealings.powerUser, dealings.powerUserUsername, dealings.powerUserPassword),
  };
}
