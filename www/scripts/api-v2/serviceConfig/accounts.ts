import type { ServiceRemoteServerConfiguration } from '../admin/ServerConnection';

/** What the web service tells of every recorder, whichever of the two connects to the other. */
export type AccountsReply = {
  id?: number;
  timeout?: number;
  passthrough?: boolean;
  user?: string;
  password?: string;
  powerUser?: boolean;
  powerUserUsername?: string;
  powerUserPassword?: string;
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
