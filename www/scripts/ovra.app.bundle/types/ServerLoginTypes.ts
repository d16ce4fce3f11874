import { N_ } from '@brinmoor/localization/N_';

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
    display: N_('Not Set'),
    description: N_('No selection has been set.'),
  },
  [ServerLoginTypes.none]: {
    key: ServerLoginTypes.none,
    display: N_('Passthrough'),
    description: N_('Automatically log in using the public passthrough account.'),
  },
  [ServerLoginTypes.auto]: {
    key: ServerLoginTypes.auto,
    display: N_('Auto'),
    description: N_('Automatically set the login information.'),
  },
  [ServerLoginTypes.serviceDefault]: {
    key: ServerLoginTypes.serviceDefault,
    display: N_('Service Default'),
    description: N_('The login information will match that provided to the service.'),
  },
  [ServerLoginTypes.explicit]: {
    key: ServerLoginTypes.explicit,
    display: N_('Manual'),
    description: N_('Enter the credentials for the server.'),
  },
};
