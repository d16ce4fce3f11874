import type { LinkState, Repetition } from '@brinmoor/chain';
import { urls } from '../head/urls';
import type { ResponseStatus } from '../ResponseStatus';
import { isRefusal } from '../request/answers';
import { ask } from '../request/call';
import type { Server } from '../Server';
import { checkerOf } from './session';
import { findOvertaker, takeTurn } from './turns';

type Wait = {
  /** Makes the repetition by which the client asks this recorder again. */
  repeat: (getState: () => LinkState, ask: () => void) => Repetition;
  /** Whether the refused log-in is still the last one. */
  isWanted: () => boolean;
  /** Called at most once. */
  onBack: () => void;
};

/** So many log-ins in a row may be refused before only the user tries again. Every other one finds the recorder off. */
const MOST_ATTEMPTS = 3;

/** How many each recorder has been sent so, and the place of the last one. */
const attempts = new WeakMap<Server, { count: number; turn: number }>();

/** How many were refused since a log-in has succeeded. */
function countRefused(server: Server): number {
  const { count, turn } = attempts.get(server) ?? { count: 0, turn: 0 };
  return findOvertaker(server, turn) ? 0 : count;
}

/**
 * Waits for a recorder that has refused a log-in in words of its own, in case it is merely off. These words tell nobody whether the
 * account has expired instead, and then another try would bring it nearer to being locked. But what the recorder answers to those
 * who have no log-in differs once it is back, and only then. One that comes and goes would lock the account all the same.
 */
export function awaitRecorder(server: Server, { repeat, isWanted, onBack }: Wait): void {
  const refused = countRefused(server);
  if (refused === MOST_ATTEMPTS) return;
  let first: string | undefined;
  let isAsking = false;
  const getState = () => (isAsking ? 'asking' : 'failed');
  const look = async () => {
    isAsking = true;
    repetition.follow();
    const answer = await askWithoutLogin(server);
    isAsking = false;
    if (first !== undefined && answer && answer !== first && isWanted()) {
      repetition.stop();
      attempts.set(server, { count: refused + 1, turn: takeTurn() });
      onBack();
      return;
    }
    first ??= answer;
    repetition.follow();
  };
  const repetition = repeat(() => (isWanted() ? getState() : 'notAsked'), look);
  void look();
}

/** Gives silence as an empty text. */
function askWithoutLogin(server: Server): Promise<string> {
  const request = { path: urls.getCameraList, data: { s: server.id }, checkService: checkerOf(server) };
  return new Promise((resolve) => {
    const take = (status: ResponseStatus) =>
      resolve(status.success || isRefusal(status) ? `${status.success} ${status.errorText}` : '');
    ask(server.service, request, take, () => []);
  });
}
