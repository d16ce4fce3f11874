import { type ActionMenuType, ActionMenuTypes } from '../../types/ActionMenu';

/**
 * What the corner menu shows once it has been swiped.
 * @param angle of the swipe in degrees: 0 to the right, 90 down, -90 up
 */
export function showAfterSwipe(shown: ActionMenuType, angle: number): ActionMenuType {
  const { none, rotary, list } = ActionMenuTypes;
  if (shown === list) return list;
  if (angle < -90 && angle > -180) return shown === rotary ? list : rotary;
  return angle > 0 && angle < 90 ? none : shown;
}
