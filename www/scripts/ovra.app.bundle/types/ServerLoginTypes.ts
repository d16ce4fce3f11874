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
