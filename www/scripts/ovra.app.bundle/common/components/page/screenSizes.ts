import { useSyncExternalStore } from 'react';

/** Makes a hook that tells whether the window is so large now. */
function follow(size: string): () => boolean {
  const query = window.matchMedia(size);
  const listen = (onChange: () => void) => {
    query.addEventListener('change', onChange);
    return () => query.removeEventListener('change', onChange);
  };
  return () => useSyncExternalStore(listen, () => query.matches);
}

/** From here on, a list has room beside its details. */
export const useWideScreen = follow('(min-width: 900px)');

/** A small tablet, whichever way it is held, and whatever is larger: no phone. */
export const useTabletScreen = follow('(min-width: 600px) and (min-height: 600px)');
