import { type ServerLoginType, ServerLoginTypes } from './ServerLoginTypes';

/** What the user has decided about one recorder. */
export type ServerUserData = {
  enabled: boolean;
  /** Both are empty unless the recorder has credentials of its own. */
  username: string;
  password: string;
  loginType: ServerLoginType;
  /** Whether somebody has chosen how to log in to this recorder alone: no other log-in takes the place of that by itself. */
  hasOwnLogin: boolean;
};

/** What counts for a recorder that nothing has been decided about. */
export const createDefaultServerUserData = (): ServerUserData => ({
  enabled: false,
  username: '',
  password: '',
  loginType: ServerLoginTypes.notSet,
  hasOwnLogin: false,
});
