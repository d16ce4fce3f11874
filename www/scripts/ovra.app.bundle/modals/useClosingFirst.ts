import { useEffect, useEffectEvent } from 'react';
import { listenToPhone } from '../host/listenToPhone';
import { isLayerOpen } from './openLayers';

/** Has Escape and the back button close a menu beside which the page goes on working, before the page takes them for itself. */
export function useClosingFirst(isOpen: boolean, onClose: () => void): void {
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (!isOpen) return;
    // Both come before the application's own listeners, which would leave the panel, the page or the application.
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || isLayerOpen()) return;
      event.preventDefault();
      close();
    };
    const onBackButton = (event: Event) => {
      if (isLayerOpen()) return;
      event.stopImmediatePropagation();
      close();
    };
    const listening = new AbortController();
    const { signal } = listening;
    document.addEventListener('keydown', onKeyDown, { signal });
    listenToPhone('backbutton', onBackButton, { capture: true, signal });
    return () => listening.abort();
  }, [isOpen]);
}
