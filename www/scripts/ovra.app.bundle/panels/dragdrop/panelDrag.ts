import { useSyncExternalStore } from 'react';

const listeners = new Set<() => void>();
let isDragged = false;

/** Whether a panel is being dragged. Whoever drags it says so; tool bars and pages follow. */
export const panelDrag = {
  set(isNowDragged: boolean): void {
    isDragged = isNowDragged;
    for (const listener of listeners) listener();
  },

  listen(listener: () => void): () => void {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};

export const useIsPanelDragged = (): boolean => useSyncExternalStore(panelDrag.listen, () => isDragged);
