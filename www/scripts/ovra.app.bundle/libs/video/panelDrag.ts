import { useSyncExternalStore } from 'react';

type PanelDrag = {
  isDragged: boolean;
  /** How often a drag was ended for the user. */
  round: number;
  /** The tool bar that takes panels, while it is there. */
  toolbar: HTMLElement | null;
};

const listeners = new Set<() => void>();
let state: PanelDrag = { isDragged: false, round: 0, toolbar: null };

function change(fields: Partial<PanelDrag>): void {
  state = { ...state, ...fields };
  for (const listener of [...listeners]) listener();
}

/** Whether a panel is being dragged. Whoever drags it says so; tool bars and pages follow. */
export const panelDrag = {
  isDragged: (): boolean => state.isDragged,
  set: (isDragged: boolean): void => change({ isDragged }),

  /** Puts a panel that is being dragged back, since what is shown there is about to change. */
  end(): void {
    if (state.isDragged) change({ isDragged: false, round: state.round + 1 });
  },

  /** Where the drop targets of a tool bar go. They belong to the drag kit, which the panels load late. */
  setToolbar: (toolbar: HTMLElement | null): void => change({ toolbar }),

  listen(listener: () => void): () => void {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};

export const useIsPanelDragged = (): boolean => useSyncExternalStore(panelDrag.listen, panelDrag.isDragged);
/** Changes when the drag kit has to begin anew. */
export const useDragRound = (): number => useSyncExternalStore(panelDrag.listen, () => state.round);
export const useDragToolbar = (): HTMLElement | null =>
  useSyncExternalStore(panelDrag.listen, () => state.toolbar);
