import { publish } from '../core/bus';
import type { SystemRecord } from '../core/records';
import { getLoadedSystems } from '../state/queries';
import { connectSystem } from './connectSystem';
import { beginStep } from './progress';

/** Milliseconds between two signs of life. */
const PERIOD = 60_000;

/**
 * Keeps the sessions of all loaded systems open, and gets a new one where one has ended all the same.
 * @param alsoDo is done along with each sign of life
 */
export function keepAlive(alsoDo: () => void): void {
  setInterval(() => {
    for (const system of getLoadedSystems()) notifyUse(system);
    alsoDo();
  }, PERIOD);
}

function notifyUse(system: SystemRecord): void {
  const { server } = system;
  const { sessionId } = server;
  server.notifyUse(({ success }) => {
    if (!success && server.sessionId === sessionId) checkSession(system);
  });
}

/** Gets a system a new session if it has lost its own. Whoever sees that it answers to nothing any more may ask for it. */
export function checkSession(system: SystemRecord): void {
  const { server } = system;
  const { sessionId } = server;
  server.checkSession((_status, isValid) => {
    // Without an answer nothing is known, and a dead spot ends no session.
    if (isValid === false && system.loaded && server.sessionId === sessionId) replaceSession(system);
  });
}

/** The cameras stay, so that panels go on with them once the system is connected again. */
function replaceSession(system: SystemRecord): void {
  system.server.forgetLogin();
  system.loaded = false;
  beginStep(system, 'failed');
  publish('loadedServersChanged', getLoadedSystems());
  publish('serverLoaded', system.server.id, false);
  connectSystem(system);
}
