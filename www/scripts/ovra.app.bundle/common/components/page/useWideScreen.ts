import { useSyncExternalStore } from 'react';

/** From here on, a list has room beside its details. */
const wide = window.matchMedia('(min-width: 900px)');

function listen(onChange: () => void): () => void {
  wide.addEventListener('change', onChange);
  return () => wide.removeEventListener('change', onChange);
}

export const useWideScreen = (): boolean => useSyncExternalStore(listen, () => wide.matches);
