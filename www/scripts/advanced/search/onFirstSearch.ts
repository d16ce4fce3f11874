import { publish, subscribe } from '../core/bus';
import type { MessageName } from '../core/messages';
import { N_ } from '../core/texts';
import { mode } from '../core/types';
import { state } from '../state/state';
import { loadOnEntry } from '../systems/loadOnEntry';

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
  const holding = new AbortController();
  /** The latest of each kind, in their order. */
  const wishes = new Map<MessageName, () => void>();
  for (const name of WISHES) hold(name, wishes, holding.signal);
  const startAll = (parts: SearchParts) => {
    holding.abort();
    for (const start of starts.splice(0)) start(parts);
    // The search begins at the end of this task.
    queueMicrotask(() => {
      for (const repeat of wishes.values()) repeat();
    });
  };
  const load = loadOnEntry(mode.search, () => import('./searchParts'), startAll, tellOfFailure);
  if (state.modes.main === mode.search) void load(); // a host page has made one more, in the middle of a search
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
