import { useEffect } from 'react';
import { useIsPanelDragged } from '../../libs/video/panelDrag';
import { enterPart } from '../../modals/focus';
import { DragDropToolbar, FocusToolbar, SearchSelectionToolbar, StopDnDToolbar } from './lateTools';
import { LiveToolbar } from './toolbars/LiveToolbar';

type LiveHeaderProps = {
  groupId: string;
  /** Whether the panels are being arranged. */
  enableDnD: boolean;
  focusSlot?: number;
  /** Whether cameras are being chosen for a search. */
  searchSelection: boolean;
  onFocusBack: () => void;
};

/** The tool bar for what is going on on the live page. */
export function LiveHeader({ groupId, enableDnD, focusSlot, searchSelection, onFocusBack }: LiveHeaderProps) {
  const isPanelDragged = useIsPanelDragged();
  const isFocused = focusSlot !== undefined;
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of them brings another bar.
  useEffect(enterPart, [searchSelection, isPanelDragged, isFocused, enableDnD]);

  if (searchSelection) return <SearchSelectionToolbar />;
  if (isPanelDragged) return <DragDropToolbar />;
  if (isFocused) return <FocusToolbar groupId={groupId} slot={focusSlot} onBackTap={onFocusBack} />;
  return enableDnD ? <StopDnDToolbar /> : <LiveToolbar />;
}
