import * as KZWEB2 from '../../../api-v2';
import SystemAlertsActions from '../../actions/SystemAlertsActions';
import { formatString } from '../../libs/UiUtils';
import APIFetchStore, { type CallReference } from '../../stores/APIFetchStore';
import { APIFetchState } from '../../types/APIFetchState';
import type { Peer } from '../../types/Peer';
import { SequenceQueueItem } from '../queue/SequenceQueueItem';

/** An action that starts a call, whose outcome two further actions tell. */
export type Call<Params extends readonly unknown[]> = CallReference & ((...params: Params) => void);

type StepOptions = {
  /** What the user reads meanwhile, translated; "{0}" stands for the name of the peer. */
  description?: string;
  /** Milliseconds after which the queue goes on without the outcome. */
  timeout?: number;
  /** Whether the next step waits for the outcome, as it does unless told otherwise. Where none does, nobody is told of a failure. */
  isAwaited?: boolean;
  /** Asked just before the step would start: it is left out when the answer is no. */
  isWanted?(): boolean;
  /** What to tell the user when the step has failed, translated; nothing where others will tell. */
  explain?(): string | undefined;
  onComplete?(): void;
  /** The highest goes first. */
  priority?(): number;
};

/** A step that makes one call about a web service or a recorder, and ends when the call has succeeded or failed. */
export function createInitStep<Params extends readonly unknown[]>(
  peer: Peer,
  call: Call<Params>,
  params: Params,
  { description = '', timeout, isAwaited = true, isWanted, explain, onComplete, priority }: StepOptions = {},
): SequenceQueueItem<Params> {
  const callbacks = {
    onBefore(item: SequenceQueueItem<Params>) {
      item.shouldExecute = isWanted?.() ?? true;
    },
    onProgress(item: SequenceQueueItem<Params>) {
      const state = APIFetchStore.getAPIFetchState(peer, call);
      item.failed = state === APIFetchState.error;
      const isSwitchedOff = !APIFetchStore.getAPIFetchStates(peer); // the answer will be dropped
      item.complete = !isAwaited || item.failed || state === APIFetchState.success || isSwitchedOff;
    },
    onComplete({ failed }: SequenceQueueItem<Params>) {
      const text = failed && explain?.();
      if (text) alertAbout(peer, text, call);
      onComplete?.();
    },
    priority,
  };
  // Not the deferred form: until the call has begun, what is known of it is the outcome of an earlier one.
  const begin = (...given: Params) => call(...given);
  return new SequenceQueueItem(begin, params, formatString(description, [peer.name]), callbacks, timeout);
}

/** Tells the user what went wrong with a web service or a recorder, until the call that has failed succeeds. */
export function alertAbout(peer: Peer, description: string, { id: call }: CallReference): void {
  const concerned =
    peer instanceof KZWEB2.Server ? { service: peer.service, server: peer } : { service: peer };
  SystemAlertsActions.addConfigAlert({ ...concerned, description, call });
}
