import type { ServerLoginType } from './ServerLoginTypes';

/** What the user has decided about one recorder. */
export type ServerUserData = {
  enabled: boolean;
  /** Both are empty unless the recorder has credentials of its own. */
  username: string;
  password: string;
  loginType: ServerLoginType;
};
