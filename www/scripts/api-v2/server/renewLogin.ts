import type { Server } from '../Server';

/** Milliseconds after which nobody expects any more that what they have tapped still happens. */
export const TAP_PATIENCE = 10_000;

/** Says whether a recorder has a new log-in, which it may take some time to get, or the old one still holds. */
type Renewal = (server: Server) => Promise<boolean>;

let renew: Renewal = async () => false;

const renewals = new WeakMap<Server, Promise<boolean>>();

/** Has a client look after its log-ins in its own way. */
export function setLoginRenewal(renewal: Renewal): void {
  renew = renewal;
}

/**
 * For a recorder that has refused a command: resolves with `true` once there is another log-in than the refused one, so that the
 * command may be given anew, or with `false` where the refusal was meant.
 */
export async function renewLogin(server: Server, refusedSession: string): Promise<boolean> {
  if (server.sessionId !== refusedSession) return true;
  const renewal = renewals.get(server) ?? renew(server).finally(() => renewals.delete(server));
  renewals.set(server, renewal);
  const isOver = new Promise<boolean>((resolve) => setTimeout(() => resolve(false), TAP_PATIENCE));
  return Promise.race([renewal, isOver]);
}
