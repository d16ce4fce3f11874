import { useSyncExternalStore } from 'react';
import { getPageDimensions } from '../stores/container/common';
import { useContainer } from '../stores/container/useContainer';

export type PageDimensions = ReturnType<typeof getPageDimensions>;

/**
 * The room for what opens above the page: that of the page's content, or the window as long as no page has been
 * measured. Draws the component again when it changes, as when the phone is turned.
 */
export function usePageDimensions(): PageDimensions {
  const measured = useContainer(getPageDimensions);
  const width = useSyncExternalStore(listenToWindowSize, () => window.innerWidth);
  const height = useSyncExternalStore(listenToWindowSize, () => window.innerHeight);
  return measured.height > 0 ? measured : { top: 0, left: 0, width, height };
}

function listenToWindowSize(onChange: () => void) {
  window.addEventListener('resize', onChange);
  return () => window.removeEventListener('resize', onChange);
}
