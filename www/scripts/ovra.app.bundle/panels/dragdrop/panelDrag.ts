import { useSyncExternalStore } from 'react';

type PanelDrag = {
  isDragged: boolean;
  /** The tool bar that takes panels, while it is there. */
  toolbar: HTMLElement | null;
};

const listeners = new Set<() => void>();
let state: PanelDrag = { isDragged: false, toolbar: null };

function change(fields: Partial<PanelDrag>): void {
  state = { ...state, ...fields };
  for (const listener of [...listeners]) listener();
}

/** Whether a panel is being dragged. Whoever drags it says so; tool bars and pages follow. */
export const panelDrag = {
  isDragged: (): boolean => state.isDragged,
  set: (isDragged: boolean): void => change({ isDragged }),

  /** Where the drop targets of a tool bar go. They belong to the drag kit, which the panels load late. */
  setToolbar: (toolbar: HTMLElement | null): void => change({ toolbar }),

  listen(listener: () => void): () => void {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};

export const useIsPanelDragged = (): boolean => useSyncExternalStore(panelDrag.listen, panelDrag.isDragged);
export const useDragToolbar = (): HTMLElement | null =>
  useSyncExternalStore(panelDrag.listen, () => state.toolbar);
