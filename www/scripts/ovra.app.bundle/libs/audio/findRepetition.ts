/** So many equal samples in a row are no accident. */
const MIN_LENGTH = 64;

/**
 * How many samples at the end of `old` are those with which `head` begins, which may itself end before. A steady tone or
 * silence fits in many places. Then the length that was expected decides.
 */
export function findRepetition(
  old: Float32Array,
  head: Float32Array,
  expectedLength: number,
): number | undefined {
  let found: number | undefined;
  for (let length = MIN_LENGTH; length <= old.length; length++) {
    const isBetter =
      found === undefined || Math.abs(length - expectedLength) < Math.abs(found - expectedLength);
    if (isBetter && isRepeated(old, head, length)) found = length;
  }
  return found;
}

function isRepeated(old: Float32Array, head: Float32Array, length: number): boolean {
  const start = old.length - length;
  for (let index = 0; index < Math.min(length, head.length); index++) {
    if (old[start + index] !== head[index]) return false;
  }
  return true;
}
