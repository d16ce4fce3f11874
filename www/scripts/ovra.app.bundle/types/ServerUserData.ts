import { type ServerLoginType, ServerLoginTypes } from './ServerLoginTypes';

/** What the user has decided about one recorder, and how to name it. */
export type ServerUserData = {
  enabled: boolean;
  /** Both are empty unless the recorder has credentials of its own. */
  username: string;
  password: string;
  loginType: ServerLoginType;
  /** Whether somebody has chosen how to log in to this recorder alone: no other log-in takes the place of that by itself. */
  hasOwnLogin: boolean;
  /** The name under which it was listed last, for when its web service lists it no more. Empty until it is listed. */
  listedName: string;
  /** The serial number that it had there, under which waits what outlives its web service. No web service is recognised by it. */
  listedSerial: string;
};

/** What counts for a recorder that nothing has been decided about. */
export const createDefaultServerUserData = (): ServerUserData => ({
  enabled: false,
  username: '',
  password: '',
  loginType: ServerLoginTypes.notSet,
  hasOwnLogin: false,
  listedName: '',
  listedSerial: '',
});
