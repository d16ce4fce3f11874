import type { LinkState, Repetition } from '@brinmoor/chain';
import { urls } from '../head/urls';
import type { ResponseStatus } from '../ResponseStatus';
import { isRefusal } from '../request/answers';
import { ask } from '../request/call';
import type { Server } from '../Server';
import { checkerOf } from './session';

type Wait = {
  /** Makes the repetition by which the client asks this recorder again. */
  repeat: (getState: () => LinkState, ask: () => void) => Repetition;
  /** Whether the refused log-in is still the last one. */
  isWanted: () => boolean;
  /** Called at most once. */
  onBack: () => void;
};

/**
 * Waits for a recorder that has refused a log-in in words of its own, in case it is merely off. These words tell nobody whether the
 * account has expired instead, and then another try would bring it nearer to being locked. But what the recorder answers to those
 * who have no log-in differs once it is back, and only then.
 */
export function awaitRecorder(server: Server, { repeat, isWanted, onBack }: Wait): void {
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
