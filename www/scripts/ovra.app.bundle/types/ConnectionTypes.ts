/** How a recorder is doing. Derived whenever somebody asks, and never stored. */
export const ConnectionTypes = {
  /** For recorders that the user has decided nothing about. */
  unknown: -1,
  connected: 0,
  /** The user has to enter a user name and a password first. */
  loginRequired: 1,
  loginFailed: 2,
  disabled: 3,
  connectionFailed: 4,
  connecting: 5,
  performingLogin: 6,
  invalidCredentials: 7,
  /** Logged in, but not everything could be fetched. */
  connectedWithErrors: 9,
} as const;

export type ConnectionType = (typeof ConnectionTypes)[keyof typeof ConnectionTypes];

/** What the user reads, by the state. Translate it where it is shown. */
export const ConnectionText: Readonly<Record<ConnectionType, string>> = {
  [ConnectionTypes.unknown]: KZ.N_('Unknown'),
  [ConnectionTypes.connected]: KZ.N_('Connected'),
  [ConnectionTypes.loginRequired]: KZ.N_('Login Required'),
  [ConnectionTypes.loginFailed]: KZ.N_('Login Failed (Internal Server Error)'),
  [ConnectionTypes.disabled]: KZ.N_('Disabled'),
  [ConnectionTypes.connectionFailed]: KZ.N_('Connection Failed'),
  [ConnectionTypes.connecting]: KZ.N_('Connecting'),
  [ConnectionTypes.performingLogin]: KZ.N_('Logging In'),
  [ConnectionTypes.invalidCredentials]: KZ.N_('Login Failed (Invalid Credentials)'),
  [ConnectionTypes.connectedWithErrors]: KZ.N_('Connected (with errors)'),
};
