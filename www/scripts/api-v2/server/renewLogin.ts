import type { Server } from '../Server';

/** Milliseconds after which nobody expects any more that what they have tapped still happens. */
export const TAP_PATIENCE = 10_000;

/** `holds`: the log-in is the one that was refused, and the recorder says that it is in order. `missing`: nobody knows of any. */
export type LoginState = 'renewed' | 'holds' | 'missing';

/** Finds out about the log-in to a recorder, and gets it a new one where it has ended. That may take some time. */
type Renewal = (server: Server) => Promise<LoginState>;

let renew: Renewal = async () => 'holds';

const renewals = new WeakMap<Server, Promise<LoginState>>();

/** Has a client look after its log-ins in its own way. */
export function setLoginRenewal(renewal: Renewal): void {
  renew = renewal;
}

/** For a recorder that has refused a command: it may be given anew once there is another log-in, and was meant where the old one holds. */
export async function renewLogin(server: Server, refusedSession: string): Promise<LoginState> {
  if (server.sessionId !== refusedSession && server.isLoggedIn()) return 'renewed';
  const renewal = renewals.get(server) ?? renew(server).finally(() => renewals.delete(server));
  renewals.set(server, renewal);
  const isOver = new Promise<LoginState>((resolve) => setTimeout(() => resolve('missing'), TAP_PATIENCE));
  return Promise.race([renewal, isOver]);
}
