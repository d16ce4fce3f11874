/*
 * Picks one of three bars: that for dragging, that for a focused panel, or a plain one with a back
 * button. Each switch between them runs enterPart again, as does the first drawing.
 */
import { useEffect } from 'react';
import { BackButton } from '../../header/BackButton';
import { DragDropToolbar } from '../../header/DragDropToolbar';
import { FocusToolbar } from '../../header/focus/FocusToolbar';
import { Toolbar } from '../../header/Toolbar';
import { useIsPanelDragged } from '../../libs/video/panelDrag';
import { enterPart } from '../../modals/focus';

type VideoPushHeaderProps = { groupId: string; focusSlot?: number; onFocusBack: () => void };

/** The tool bar for what is going on on the page. */
export function VideoPushHeader({ groupId, focusSlot, onFocusBack }: VideoPushHeaderProps) {
  const isPanelDragged = useIsPanelDragged();
  // Compared with undefined, since slot 0 is falsy and can be focused as well.
  const isFocused = focusSlot !== undefined;
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of them brings another bar.
  useEffect(enterPart, [isPanelDragged, isFocused]);

  // Dragging goes first, so it replaces the focus bar too.
  if (isPanelDragged) return <DragDropToolbar />;
  if (isFocused) return <FocusToolbar groupId={groupId} slot={focusSlot} onBackTap={onFocusBack} />;
  return <Toolbar left={[<BackButton key="back" />]} />;
}
