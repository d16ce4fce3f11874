import { noop } from 'es-toolkit';
import { createContext, useContext, useLayoutEffect } from 'react';

/**
 * Keeps what owns an open layer on the page until the returned function is called. Whoever may take its content off
 * the page at any moment provides it, as a long list does for each of its rows.
 */
export const KeepOwner = createContext<() => () => void>(() => noop);

/** For everything that opens above the page: without its owner it would be gone. */
export function useKeptOwner(): void {
  const keep = useContext(KeepOwner);
  useLayoutEffect(() => keep(), [keep]);
}
