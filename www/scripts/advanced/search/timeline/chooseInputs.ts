export type Selections = { readonly cameras: readonly boolean[]; readonly audio: readonly boolean[] };

/** One input, by its place among those of its kind. */
export type Pressed = { readonly kind: keyof Selections; readonly place: number };

/**
 * Which inputs are selected after a press on the name of one. Alone it takes the place of all others; otherwise it is added or
 * taken away, though never more than one microphone is heard. Gives nothing where that changes nothing, or leaves none.
 */
export function chooseInputs(
  selected: Selections,
  { kind, place }: Pressed,
  isAdded: boolean,
): Selections | undefined {
  const isPressed = (of: keyof Selections, index: number) => of === kind && index === place;
  const chosen: Selections = {
    cameras: selected.cameras.map((isOn, index) =>
      isAdded ? isOn !== isPressed('cameras', index) : isPressed('cameras', index),
    ),
    audio: selected.audio.map((isOn, index) => {
      if (isAdded && kind === 'cameras') return isOn;
      return isPressed('audio', index) && !(isAdded && isOn);
    }),
  };
  const listOf = ({ cameras, audio }: Selections) => [...cameras, ...audio];
  const before = listOf(selected);
  const after = listOf(chosen);
  const isSame = after.every((isOn, index) => isOn === before[index]);
  return isSame || !after.includes(true) ? undefined : chosen;
}
