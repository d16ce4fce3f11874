export type Selections = { readonly cameras: readonly boolean[]; readonly audio: readonly boolean[] };

/** One input, by its place among those of its kind. */
export type Pressed = { readonly kind: keyof Selections; readonly place: number };

/**
 * Which inputs are selected after a press on the name of one. Nothing where that changes nothing, or leaves none.
 *
 * @param isAdded whether a camera is added or taken away. Otherwise it is the only one that is seen, and all are after another press.
 */
export function chooseInputs(
  selected: Selections,
  pressed: Pressed,
  isAdded: boolean,
): Selections | undefined {
  const chosen =
    pressed.kind === 'audio'
      ? pressMicrophone(selected, pressed.place)
      : pressCamera(selected, pressed.place, isAdded);
  const listOf = ({ cameras, audio }: Selections) => [...cameras, ...audio];
  const before = listOf(selected);
  const after = listOf(chosen);
  const isSame = after.every((isOn, index) => isOn === before[index]);
  return isSame || !after.includes(true) ? undefined : chosen;
}

/** Never more than one is heard. What is seen and what is heard are chosen apart. */
const pressMicrophone = ({ cameras, audio }: Selections, place: number): Selections => ({
  cameras,
  audio: audio.map((isOn, index) => index === place && !isOn),
});

function pressCamera({ cameras, audio }: Selections, place: number, isAdded: boolean): Selections {
  const isPressed = (index: number) => index === place;
  if (isAdded) return { cameras: cameras.map((isOn, index) => isOn !== isPressed(index)), audio };
  const isAlone = cameras.every((isOn, index) => isOn === isPressed(index));
  return isAlone
    ? { cameras: cameras.map(() => true), audio }
    : { cameras: cameras.map((_isOn, index) => isPressed(index)), audio };
}
