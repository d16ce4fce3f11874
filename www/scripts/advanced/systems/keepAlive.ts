import { keepCallingEach } from '@brinmoor/chain/keepCallingEach';
import { ResponseStatus } from '../../api-v2/ResponseStatus';
import { isRefusal } from '../../api-v2/request/answers';
import { setLoginRenewal } from '../../api-v2/server/renewLogin';
import { publish } from '../core/bus';
import type { SystemRecord } from '../core/records';
import { getLoadedSystems, getSystem } from '../state/queries';
import { bringUp } from './connectSystem';
import { Link } from './Link';
import { beginStep, waitForEnd } from './progress';
import { watchLogin } from './systemLists';

/** Milliseconds between two signs of life of a system. */
const PERIOD = 60_000;

/** Keeps the sessions of all loaded systems open, and gets a new one where one has ended all the same. */
export function keepAlive(): void {
  setLoginRenewal(async (server) => {
    const { id, sessionId } = server;
    const system = getSystem(id);
    if (system && (await checkSession(system))) return 'holds';
    if (system) await waitForEnd(system);
    return server.isLoggedIn() && server.sessionId !== sessionId ? 'renewed' : 'missing';
  });
  keepCallingEach(getLoadedSystems, notifyUse, PERIOD);
}

function notifyUse(system: SystemRecord): void {
  const { server, loaded } = system;
  const { sessionId } = server;
  if (!loaded) return; // it was logged out of since its turn was fixed
  server.notifyUse(({ success }) => {
    if (!success && server.sessionId === sessionId) void checkSession(system);
  });
}

const checks = new WeakMap<SystemRecord, Link<[isValid: boolean]>>();

/**
 * Gets a system a new session if it has lost its own. Whoever sees that it answers to nothing any more may ask for it. Without an
 * answer nothing is known, since a dead spot ends no session, and so it is asked again. Tells whether the session is known to hold.
 */
export async function checkSession(system: SystemRecord): Promise<boolean> {
  const { server } = system;
  const check =
    checks.get(system) ??
    new Link<[isValid: boolean]>({
      owner: server.id,
      watch: () => watchLogin(system),
      send: (callback) =>
        server.checkSession((status, isValid) => {
          // Some web services refuse even this question where the session has ended.
          if (isRefusal(status)) callback(new ResponseStatus(true), false);
          else callback(status, isValid);
        }),
      take: (isValid) => {
        if (isValid === false && system.loaded) replaceSession(system);
      },
    });
  checks.set(system, check);
  await check.join();
  return check.state === 'known';
}

/** The cameras stay, so that panels go on with them once the system is connected again. */
function replaceSession(system: SystemRecord): void {
  system.server.forgetLogin();
  system.loaded = false;
  beginStep(system, 'failed');
  publish('loadedServersChanged', getLoadedSystems());
  publish('serverLoaded', system.server.id, false);
  bringUp(system, 'window');
}
