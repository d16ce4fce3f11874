import type { MouseEvent } from 'react';
import { useHold } from '../../common/gestures/useHold';
import type { ActionMenuItemData } from '../../types/ActionMenu';

/** What an item's element needs so that the item hears of taps and presses. */
export function useItemHandlers({
  onPress,
  onPressUp,
  onTap,
}: Pick<ActionMenuItemData, 'onPress' | 'onPressUp' | 'onTap'>) {
  const { holdProps } = useHold({ onPress, onPressUp, handlessPress: 'until the next' });
  const onClick = (event: MouseEvent) => {
    event.stopPropagation();
    onTap?.();
  };
  return { ...holdProps, onClick };
}
