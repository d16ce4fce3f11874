import { useSyncExternalStore } from 'react';
import type { ContainerState } from './ContainerState';
import store from './index';

/**
 * Draws the component again when what `select` takes from the state container has changed, and only then. Use the
 * getters of the container as they are: `useContainer(getPageDimensions)`. A selector must not build a new record.
 */
export const useContainer = <Selection>(select: (state: ContainerState) => Selection): Selection =>
  useSyncExternalStore(store.subscribe, () => select(store.getState()));
