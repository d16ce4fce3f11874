import { keepCalling } from '@brinmoor/chain/keepCalling';
import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { UxConstants } from '../libs/UxConstants';
import { useStores } from '../libs/useStores';
import ApplicationStore from '../stores/ApplicationStore';

type PollProps<Args extends unknown[]> = {
  /** A new function begins the polling anew: give an action itself, not a function made while drawing. */
  action: (...args: Args) => unknown;
  /** New ones wait for the next call. */
  args?: Args;
  enabled?: boolean;
  /** Between two calls, in milliseconds. */
  interval?: number;
  children?: ReactNode;
};

/**
 * Does periodic work for as long as it is mounted and the application isn't paused: calls an action at once, and
 * again after every interval.
 */
export function Poll(props: PollProps<[]>): ReactNode;
export function Poll<Args extends unknown[]>(props: PollProps<Args> & { args: Args }): ReactNode;
export function Poll({
  action,
  args = [],
  enabled = true,
  interval = UxConstants.interval.medium,
  children,
}: PollProps<unknown[]>) {
  const isPaused = useStores(ApplicationStore.isAppPaused);
  const isPolling = enabled && !isPaused;
  const getArgs = useEffectEvent(() => args);

  useEffect(
    () => (isPolling ? startPolling(() => action(...getArgs()), interval) : undefined),
    [action, isPolling, interval],
  );

  return children;
}

/** Calls until the returned function is called. */
function startPolling(call: () => unknown, interval: number): () => void {
  let cancel: (() => void) | undefined;
  let isStopped = false;

  const run = () => {
    const result = call();
    // Work that takes its time is waited for, whether it ends well or badly.
    if (result instanceof Promise) result.then(runLater, runLater);
    else if (!isStopped) cancel = keepCalling(call, interval);
  };
  const runLater = () => {
    if (isStopped) return;
    const timer = setTimeout(run, interval);
    cancel = () => clearTimeout(timer);
  };

  run();
  return () => {
    isStopped = true;
    cancel?.();
  };
}
