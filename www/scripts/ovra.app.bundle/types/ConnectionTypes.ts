import { N_ } from '@brinmoor/localization/N_';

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
  /** For a reason that the recorder has put into words, such as that the account has expired. */
  loginRefused: 10,
} as const;

export type ConnectionType = (typeof ConnectionTypes)[keyof typeof ConnectionTypes];

/** What the user reads, by the state. Translate it where it is shown. */
export const ConnectionText: Readonly<Record<ConnectionType, string>> = {
  [ConnectionTypes.unknown]: N_('Unknown'),
  [ConnectionTypes.connected]: N_('Connected'),
  [ConnectionTypes.loginRequired]: N_('Login Required'),
  [ConnectionTypes.loginFailed]: N_('Login Failed (Internal Server Error)'),
  [ConnectionTypes.disabled]: N_('Disabled'),
  [ConnectionTypes.connectionFailed]: N_('Connection Failed'),
  [ConnectionTypes.connecting]: N_('Connecting'),
  [ConnectionTypes.performingLogin]: N_('Logging In'),
  [ConnectionTypes.invalidCredentials]: N_('Login Failed (Invalid Credentials)'),
  [ConnectionTypes.connectedWithErrors]: N_('Connected (with errors)'),
  [ConnectionTypes.loginRefused]: N_('Login Refused'),
};
