import { isEqual, pick } from 'es-toolkit';
import { DeviceUtils } from '../../libs/device/DeviceUtils';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { withoutOwners } from '../../types/StoreUtils';
import ServerStore from '../ServerStore';

/*
 * Other people may sit down at a desktop browser. So what a recorder has told somebody with a log-in of their own, such as the way to
 * its cloud, is stored there no more than that log-in, and belongs to the window alone.
 */

/** By server key. */
type ByServer<Value> = Readonly<Record<string, Value>>;

let latest: readonly string[] = [];

/** The keys of the recorders that ask the next user of a browser for a log-in: the very same list until it changes. */
export function listPersonalKeys(): readonly string[] {
  const keys = DeviceUtils.isBrowser() ? findPersonalKeys() : [];
  if (!isEqual(keys, latest)) latest = keys;
  return latest;
}

const findPersonalKeys = () =>
  Object.entries(ServerStore.getState().userData).flatMap(([key, { hasOwnLogin, loginType }]) =>
    hasOwnLogin && loginType === ServerLoginTypes.explicit ? [key] : [],
  );

/** What may be stored. */
export const withoutPersonal = <Value>(known: ByServer<Value>): ByServer<Value> =>
  withoutOwners(known, ...listPersonalKeys());

/** What was stored, be it by another window, with what only this one knows. */
export const withPersonal = <Value>(stored: ByServer<Value>, known: ByServer<Value>): ByServer<Value> => ({
  ...withoutPersonal(stored),
  ...pick(known, [...listPersonalKeys()]),
});
