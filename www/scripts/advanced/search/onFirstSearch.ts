import { publish, subscribe } from '../core/bus';
import type { MessageName } from '../core/messages';
import { N_ } from '../core/texts';
import { mode } from '../core/types';
import { loadPersistently } from '../kit/loadLate';
import { state } from '../state/state';

type SearchParts = typeof import('./searchParts');

/** What may be asked of search mode before it is there. */
const WISHES = [
  'setSearchInputs',
  'retrieveSearchMetadata',
  'setSearchPosition',
  'changeSearchSpeed',
  'setVideoExportStartTime',
  'setVideoExportEndTime',
  'showVideoExportDialog',
] as const;

const starts: ((parts: SearchParts) => void)[] = [];

/**
 * Starts what works in search mode alone when that mode is first entered, since all of it loads then. Whoever has asked first
 * is started first.
 */
export function onFirstSearch(start: (parts: SearchParts) => void): void {
  if (starts.push(start) === 1) awaitFirstSearch();
}

function awaitFirstSearch(): void {
  const ending = new AbortController();
  let isLoading = false;
  /** The latest of each kind, in their order. */
  const wishes = new Map<MessageName, () => void>();
  for (const name of WISHES) hold(name, wishes, ending.signal);
  const isEntered = () => state.modes.main === mode.search;
  const load = async () => {
    if (isLoading) return;
    isLoading = true;
    const parts = await loadPersistently(() => import('./searchParts'), isEntered, tellOfFailure);
    isLoading = false;
    if (!parts) return;
    ending.abort();
    for (const start of starts.splice(0)) start(parts);
    // The search begins at the end of this task.
    queueMicrotask(() => {
      for (const repeat of wishes.values()) repeat();
    });
  };
  subscribe('modeChange', (changed) => changed === mode.search && load(), ending.signal);
  if (isEntered()) void load(); // a host page has made one more, in the middle of a search
}

const tellOfFailure = () => publish('setTextOsd', 0, N_('Connection Error'), 'middle-center');

function hold<Name extends MessageName>(
  name: Name,
  wishes: Map<MessageName, () => void>,
  until: AbortSignal,
): void {
  subscribe(
    name,
    (...args) => {
      wishes.delete(name);
      wishes.set(name, () => publish(name, ...args));
    },
    until,
  );
}
