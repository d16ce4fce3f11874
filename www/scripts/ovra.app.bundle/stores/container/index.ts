import { configureStore } from '@reduxjs/toolkit';
import { reducer } from './reducer';

/** The second state container, beside the flux stores. It holds passwords, so no tool may look into it. */
const store = configureStore({ reducer, devTools: false });
export default store;
