/** How the application logs in to a recorder. The numbers are stored: never change them. */
export const ServerLoginTypes = {
  /** Nothing chosen yet. */
  notSet: -1,
  /** No log-in: the recorder is used with what it allows to everybody. */
  none: 0,
  /** With the credentials that the web service holds for the recorder. */
  auto: 1,
  /** With the credentials that the user set for all recorders of the web service. */
  serviceDefault: 2,
  /** With credentials of the recorder's own. */
  explicit: 3,
} as const;

export type ServerLoginType = (typeof ServerLoginTypes)[keyof typeof ServerLoginTypes];

type LoginInfoRow = { key: ServerLoginType; display: string; description: string };

/** What the user reads about each type. Translate the texts where they are shown. */
export const ServerLoginInfo: Readonly<Record<ServerLoginType, LoginInfoRow>> = {
  [ServerLoginTypes.notSet]: {
    key: ServerLoginTypes.notSet,
    display: KZ.N_('Not Set'),
    description: KZ.N_('No selection has been set.'),
  },
  [ServerLoginTypes.none]: {
    key: ServerLoginTypes.none,
    display: KZ.N_('Passthrough'),
    description: KZ.N_('Automatically log in using the public passthrough account.'),
  },
  [ServerLoginTypes.auto]: {
    key: ServerLoginTypes.auto,
    display: KZ.N_('Auto'),
    description: KZ.N_('Automatically set the login information.'),
  },
  [ServerLoginTypes.serviceDefault]: {
    key: ServerLoginTypes.serviceDefault,
    display: KZ.N_('Service Default'),
    description: KZ.N_('The login information will match that provided to the service.'),
  },
  [ServerLoginTypes.explicit]: {
    key: ServerLoginTypes.explicit,
    display: KZ.N_('Manual'),
    description: KZ.N_('Enter the credentials for the server.'),
  },
};
