/*
 * Turns messages into binary frames and back. A frame is a header of 32 bytes, followed by the
 * topic, the data as JSON text and the blob, whose lengths stand in the header. Encoder and
 * decoder find each field only by its position, so both have to go through the fields in the same
 * order and widths. Each keeps a moving offset, which is why every call makes a new one.
 */
import type { MarshalledMessage } from './messages';
import { fromUuid, toUuid } from './uuid';

/** Writes and reads the data of a message. */
export class JsonSerializer {
  readonly isBinary = false;

  serialize(value: unknown): string {
    return JSON.stringify(value);
  }

  unserialize(text: string): unknown {
    return JSON.parse(text);
  }
}

/** Writes and reads whole frames. What can't be read throws. */
export class CompositeSerializer {
  readonly isBinary = true;
  /** By the bits of the flags that name them. Every other number is read as JSON, too. */
  readonly #dataSerializers: Readonly<Record<number, JsonSerializer>> = { 0: new JsonSerializer() };

  serialize(message: MarshalledMessage): ArrayBuffer {
    return new MessageEncoder(this.#choose(message.header.flags)).encode(message);
  }

  /**
   * The decoder gets a function instead of a serializer, because the flags that decide are known
   * only once it has read them from the frame.
   */
  unserialize(frame: ArrayBuffer): MarshalledMessage {
    return new MessageDecoder(frame, (flags) => this.#choose(flags)).parse();
  }

  #choose(flags: number): JsonSerializer {
    // Bits 3 and 4 choose: flags of 8 give 1, which has no entry, and so fall back to JSON.
    return this.#dataSerializers[(flags >> 3) & 3] ?? new JsonSerializer();
  }
}

const HEADER_LENGTH = 32;
const REQUEST_ID_LENGTH = 16;

class MessageEncoder {
  readonly #serializer: JsonSerializer;
  #bytes = new Uint8Array();
  #offset = 0;

  constructor(serializer: JsonSerializer) {
    this.#serializer = serializer;
  }

  encode({ header, payload, blob = new Uint8Array() }: MarshalledMessage): ArrayBuffer {
    const encoder = new TextEncoder();
    const topic = encoder.encode(header.topic);
    const data = encoder.encode(this.#serializer.serialize(payload));
    // The size has to be exact, as the decoder refuses surplus bytes. The header adds up to 1 + 2
    // + 1 + 1 + 1 + 16 + 2 + 4 + 4 = 32.
    const buffer = new ArrayBuffer(HEADER_LENGTH + topic.length + data.length + blob.length);
    this.#bytes = new Uint8Array(buffer);
    this.#putNumber(header.request, 1);
    this.#putNumber(header.flags, 2);
    this.#putNumber(header.subProtocol, 1);
    this.#putNumber(header.subProtocolFlags, 1);
    this.#putNumber(0, 1); // reserved
    this.#put(fromUuid(header.rid));
    // Lengths count encoded bytes, not characters. Two bytes hold at most 65535.
    this.#putNumber(topic.length, 2);
    this.#putNumber(data.length, 4);
    this.#putNumber(blob.length, 4);
    for (const part of [topic, data, blob]) this.#put(part);
    return buffer;
  }

  /** The highest byte comes first. */
  #putNumber(value: number, length: number): void {
    // The array keeps the low 8 bits of each number: 258 in two bytes becomes 1 and 2.
    this.#put(Uint8Array.from({ length }, (_, index) => value >>> (8 * (length - 1 - index))));
  }

  #put(bytes: Uint8Array): void {
    this.#bytes.set(bytes, this.#offset);
    this.#offset += bytes.length;
  }
}

class MessageDecoder {
  readonly #bytes: Uint8Array;
  readonly #chooseSerializer: (flags: number) => JsonSerializer;
  #offset = 0;

  constructor(frame: ArrayBuffer, chooseSerializer: (flags: number) => JsonSerializer) {
    this.#bytes = new Uint8Array(frame);
    this.#chooseSerializer = chooseSerializer;
  }

  parse(): MarshalledMessage {
    const request = this.#takeNumber(1);
    const flags = this.#takeNumber(2);
    const subProtocol = this.#takeNumber(1);
    const subProtocolFlags = this.#takeNumber(1);
    this.#take(1); // reserved
    const rid = toUuid(this.#take(REQUEST_ID_LENGTH));
    const [topicLength, dataLength, blobLength] = [2, 4, 4].map((length) => this.#takeNumber(length));
    const topic = readText(this.#take(topicLength));
    const text = readText(this.#take(dataLength));
    const blob = this.#take(blobLength);
    if (this.#offset !== this.#bytes.length) throw new RangeError('the frame is longer than it says');
    // Empty text isn't valid JSON and would throw, so it stands for an empty object.
    const payload = text === '' ? {} : this.#chooseSerializer(flags).unserialize(text);
    if (blob.length > 0) attach(blob, payload);
    return { header: { request, rid, topic, flags, subProtocol, subProtocolFlags }, payload };
  }

  #takeNumber(length: number): number {
    // Multiplying keeps a length of four bytes positive, where shifting could set the sign bit.
    return this.#take(length).reduce((value, byte) => value * 256 + byte, 0);
  }

  /** A copy, which doesn't keep the whole frame. */
  #take(length = 0): Uint8Array {
    // `slice` stops at the end of the frame without an error, so only the length of the result
    // shows that bytes are lacking.
    const taken = this.#bytes.slice(this.#offset, this.#offset + length);
    if (taken.length < length) throw new RangeError('the frame is shorter than it says');
    this.#offset += length;
    return taken;
  }
}

/** Without data there is nothing that the blob could belong to. */
function attach(blob: Uint8Array, payload: unknown): void {
  if (!payload || typeof payload !== 'object' || !('data' in payload)) return;
  const { data } = payload;
  if (data && typeof data === 'object') Object.assign(data, { blob });
}

/** Older web services write each character as one byte: what is no UTF-8 is theirs. */
function readText(bytes: Uint8Array): string {
  try {
    // `fatal` makes bad bytes throw, which leads to the fallback, instead of replacing them.
    return new TextDecoder('utf-8', { fatal: true, ignoreBOM: true }).decode(bytes);
  } catch {
    return Array.from(bytes, (byte) => String.fromCharCode(byte)).join('');
  }
}
