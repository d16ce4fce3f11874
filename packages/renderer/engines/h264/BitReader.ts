/** Reads the fields of an H.264 unit. Reading past its end throws. */
export class BitReader {
  readonly #bytes: Uint8Array;
  #position = 0;

  constructor(unit: Uint8Array) {
    // A 03 behind two zeros is only there to keep them from looking like a start code.
    this.#bytes = unit.filter((byte, at) => !(byte === 3 && unit[at - 1] === 0 && unit[at - 2] === 0));
  }

  /** How many bits have been read. */
  get position(): number {
    return this.#position;
  }

  /** All bits, as ones and zeros. */
  toDigits(): string {
    return Array.from(this.#bytes, (byte) => byte.toString(2).padStart(8, '0')).join('');
  }

  flag(): boolean {
    const byte = this.#bytes[this.#position >> 3];
    if (byte === undefined) throw new RangeError('The unit is too short.');
    return ((byte >> (7 - (this.#position++ & 7))) & 1) === 1;
  }

  bits(count: number): number {
    let value = 0;
    for (let read = 0; read < count; read++) value = 2 * value + Number(this.flag());
    return value;
  }

  /** An Exp-Golomb number. */
  unsigned(): number {
    let zeros = 0;
    while (!this.flag()) zeros++;
    return 2 ** zeros - 1 + this.bits(zeros);
  }

  signed(): number {
    const code = this.unsigned();
    return code % 2 === 1 ? (code + 1) / 2 : -code / 2;
  }
}
