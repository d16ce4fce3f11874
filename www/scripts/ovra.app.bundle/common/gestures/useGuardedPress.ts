import { type MouseEvent, useCallback, useLayoutEffect, useRef } from 'react';
import { guardPresses, type PressGuard } from './guardPresses';

/**
 * For what opens a door, arms a partition or the like, where a press must do what its control showed when it began.
 * Spread the result on a button, a row or a menu item.
 *
 * @param identity says what a press does to what. A switch that is to be turned back at once names only itself.
 * @param onPress left away, the control is disabled
 */
export function useGuardedPress(identity: string, onPress: (() => void) | undefined) {
  const guard = useRef<PressGuard>(undefined);
  // React gives null to whoever returns no way to detach, so never here.
  const ref = useCallback((element: HTMLElement | null) => {
    if (!element) return;
    const own = guardPresses(element);
    guard.current = own;
    return () => own.stop();
  }, []);
  const isDisabled = onPress === undefined;
  useLayoutEffect(() => guard.current?.update(identity, isDisabled));
  const onTap = (event: MouseEvent) => {
    if (guard.current?.accepts(event.nativeEvent)) onPress?.();
    else event.stopPropagation(); // a menu would close as if it had done something
  };
  return { ref, onTap, disabled: isDisabled };
}
