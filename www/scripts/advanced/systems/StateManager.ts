/** Keeps the shared state true. */
export class StateManager {}
