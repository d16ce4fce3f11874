import { configureStore } from '@reduxjs/toolkit';
import { noteRead } from '../../libs/flux/reads';
import { reducer } from './reducer';

// It holds passwords, so no tool may look into it.
const container = configureStore({ reducer, devTools: false });
const seenFromWithin = { getState: container.getState, listen: container.subscribe };

/** The second state container, beside the flux stores. `useStores` and `followStores` follow what is read of it, too. */
export const stateContainer = {
  ...container,
  getState: () => {
    noteRead(seenFromWithin);
    return container.getState();
  },
};
