import type { GestureHandler, GestureHandlers } from './GestureEvent';

/** What a `HammerTapWrapper` needs around an element that is tapped or held. While disabled, it is neither. */
export const useLongPress = (
  onLongPress?: GestureHandler,
  onClick?: GestureHandler,
  isEnabled = true,
): GestureHandlers => (isEnabled ? { onTap: onClick, onTapHold: onLongPress } : {});
