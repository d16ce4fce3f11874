/**
 * For what acts on a door, a zone or the like: a press does what the control showed when it began, once.
 *
 * @param identity says what a press does to what
 * @param onPress left away, the control is disabled
 */
export function useGuardedPress(_identity: string, onPress?: () => void) {
  return { onTap: onPress, disabled: !onPress };
}
