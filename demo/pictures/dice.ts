/** Repeatable chance: the same throw always gives the same number, from 0 up to 1. */
export type Dice = (throwNumber: number) => number;

function scramble(value: number): number {
  let mixed = Math.imul(value ^ (value >>> 16), 0x45d9f3b);
  mixed = Math.imul(mixed ^ (mixed >>> 16), 0x45d9f3b);
  // The shift by 0 makes the number unsigned, 0 to 2 ** 32 - 1, which keeps a throw below 1 after
  // the division.
  return (mixed ^ (mixed >>> 16)) >>> 0;
}

export function diceFor(name: string, game: number): Dice {
  let seed = game;
  // Each letter is mixed into the result of those before it, so their order counts too.
  for (const letter of name) seed = scramble(seed + letter.charCodeAt(0));
  return (throwNumber) => scramble(seed + throwNumber * 7919) / 2 ** 32;
}

export function pick<Item>(
  dice: Dice,
  throwNumber: number,
  [first, ...others]: readonly [Item, ...Item[]],
): Item {
  // With seven items a throw of 0.5 gives floor(3.5) = 3, the fourth item.
  const index = Math.floor(dice(throwNumber) * (others.length + 1));
  return index === 0 ? first : (others[index - 1] ?? first);
}
