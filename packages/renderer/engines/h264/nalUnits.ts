/** The kinds of H.264 units that matter here. */
export const NalType = { slice: 1, idrSlice: 5, sei: 6, sps: 7, pps: 8 } as const;

export const typeOf = (unit: Uint8Array): number => (unit[0] ?? 0) & 0x1f;

/** The units of a message, as views without their start codes. A message that begins with none is no H.264. */
export function splitUnits(message: Uint8Array): Uint8Array[] {
  const units: Uint8Array[] = [];
  let start = findUnit(message, 0);
  if (start > 4) return units;
  while (start < message.length) {
    const next = findUnit(message, start);
    let end = next > message.length ? message.length : next - 3;
    while (end > start && message[end - 1] === 0) end--; // a start code may have a third zero
    if (end > start) units.push(message.subarray(start, end));
    start = next;
  }
  return units;
}

/** Where the next unit begins, behind its 00 00 01; infinity when there is none. */
function findUnit(message: Uint8Array, from: number): number {
  for (let at = message.indexOf(1, from + 2); at !== -1; at = message.indexOf(1, at + 1)) {
    if (message[at - 1] === 0 && message[at - 2] === 0) return at + 1;
  }
  return Number.POSITIVE_INFINITY;
}
