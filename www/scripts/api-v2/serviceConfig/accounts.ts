import type { ServiceRemoteServerConfiguration } from '../admin/ServerConnection';
import { flagOf, numberOf, textOf } from '../request/reading';

/** What the web service tells of every recorder, whichever of the two connects to the other. */
export const accountMembers = {
  id: numberOf,
  timeout: numberOf,
  passthrough: flagOf,
  user: textOf,
  password: textOf,
  powerUser: flagOf,
  powerUserUsername: textOf,
  powerUserPassword: textOf,
  friendlyName: textOf,
};

type Accounts = Omit<ServiceRemoteServerConfiguration, 'identifier'>;

/** The same in the order in which it is sent. The web service itself owns the other fields. */
export const writeAccounts = (server: Accounts) => ({
  passthrough: server.passthrough,
  user: server.username,
  password: server.password,
  timeout: server.timeout,
  powerUser: server.powerUser,
  powerUserUsername: server.powerUserUsername,
  powerUserPassword: server.powerUserPassword,
});
