import { publish } from '../core/bus';
import type { SystemRecord } from '../core/records';
import { getSystem } from '../state/queries';
import { state } from '../state/state';
import { loadSystem } from './loadSystem';
import { askForPassword, findProof, logIn } from './logIn';
import { beginStep, countSystem, isUnderWay, progressOf, waitForEnd } from './progress';

/** What a system does at the start: it opens by itself, or one of these. `later`: somebody has to type a password some time. */
type Start = NonNullable<ReturnType<typeof findProof>> | { by: 'question' | 'later' | 'logOut' };

/** Brings up the systems that the user keeps connected, all side by side, and tells when the last one has ended. */
export async function startSystems(ids: readonly string[]): Promise<void> {
  publish('restoreSavedUiState');
  if (ids.length === 0) {
    publish('multipleServersLoaded', []);
    return;
  }
  const systems = ids.flatMap((id) => getSystem(id) ?? []);
  const starts = systems.map((system) => ({ system, start: startOf(system) }));
  const startingBy = (by: Start['by']) => starts.filter(({ start }) => start.by === by);

  // One that was never here has nothing to end, and the address may be about to connect it.
  for (const { system } of startingBy('logOut'))
    if (system.cameras.length > 0) publish('logoutServer', system.server.id);
  // The latest question is on top, and so they come in the order of the systems.
  for (const { system } of startingBy('question').reverse()) askForPassword(system);
  for (const { system } of startingBy('later')) beginStep(system, 'asking'); // the vault may open yet, and answer
  // The address comes next, in the same task, and connects those that it names: the first picture must not wait for all others.
  await undefined;
  const isIdle = (system: SystemRecord) => progressOf(system) === 'idle';
  // Loads come before log-ins: each of them brings cameras, and perhaps the first picture.
  for (const { system } of startingBy('nothing')) if (isIdle(system)) void loadSystem(system);
  for (const { system, start } of starts) {
    const isLogin = start.by === 'token' || start.by === 'kept' || start.by === 'password';
    if (isLogin && isIdle(system)) void logIn(system, start);
    if (!isUnderWay(system)) countSystem();
  }

  await Promise.all(startingBy('token').map(({ system }) => waitForEnd(system)));
  publish('tokenServersLoaded');
  await Promise.all(systems.map(waitForEnd));
  publish('multipleServersLoaded');
}

function startOf(system: SystemRecord): Start {
  const { id } = system.server;
  const { enabled, prompt } = state.localStorageInfo;
  const proof = findProof(system, 'start');
  if (proof) return proof;
  if (prompt.includes(id)) return { by: 'question' };
  return { by: enabled.includes(id) ? 'later' : 'logOut' };
}
