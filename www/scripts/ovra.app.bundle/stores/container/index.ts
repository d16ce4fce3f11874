import { noteRead } from '../../libs/flux/reads';
import type { ContainerChange, ContainerDispatch, ContainerState, ContainerThunk } from './ContainerState';
import { INITIAL_STATE } from './wholeState';

let state = INITIAL_STATE;
const listeners = new Set<() => void>();
const getState = () => state;

/** Calls the listener after every change of the state, until the returned function is called. */
function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

function dispatch<Result>(action: ContainerChange | ContainerThunk<Result>): Result | undefined {
  if (typeof action === 'function') return action(stateContainer.dispatch, getState);
  const before = state;
  state = action.change(before);
  if (state !== before) for (const listener of [...listeners]) listener();
  return undefined;
}

const seenFromWithin = { getState, listen: subscribe };

/** The second state container, beside the flux stores. `useStores` and `followStores` follow what is read of it, too. */
export const stateContainer = {
  dispatch: dispatch as ContainerDispatch,
  subscribe,
  getState(): ContainerState {
    noteRead(seenFromWithin);
    return state;
  },
};
