/** Reads the messages of a video WebSocket. No imports here: the client library loads this file without React. */

/** One message, its head read. A head that is broken or too short gives an invalid time and zeros. */
export type StreamFrame = {
  time: Date;
  /** 32 bits, unsigned. */
  flags: number;
  /** The frame can be decoded by itself. */
  isIframe: boolean;
  /** A view of the message, not a copy. */
  data: Uint8Array<ArrayBuffer>;
};

/** Bytes: 24 of time, 4 of flags, 1 that marks a key frame. */
export const FRAME_HEAD_LENGTH = 29;

/** Bytes of the H.264 SEI, unescaped: type, size, 16 of identifier, then the same head. */
export const SEI_RBSP_LENGTH = 47;

const TIME_LENGTH = 24;
const KEY_FRAME_OFFSET = 28;
/** After the start code and the NAL header. */
const SEI_OFFSET = 5;

/** `Date` by itself finds a day in almost any text. */
const WHOLE_TIME = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(\.\d+)?(Z|[+-]\d\d:\d\d)/;

/** Reads the frames of one stream. */
export class FrameReader {
  readonly #decoder = new TextDecoder();

  /** A message of any format but H.264: the head, then the frame. */
  readPlain(message: ArrayBuffer): StreamFrame {
    const bytes = new Uint8Array(message);
    return this.#read(bytes, bytes.subarray(FRAME_HEAD_LENGTH));
  }

  /** An H.264 message: the head stands in its first unit, which stays in the data since decoders pass over it. */
  readH264(message: ArrayBuffer): StreamFrame {
    const bytes = new Uint8Array(message);
    return this.#read(unescapeSei(bytes).subarray(SEI_RBSP_LENGTH - FRAME_HEAD_LENGTH), bytes);
  }

  #read(head: Uint8Array, data: StreamFrame['data']): StreamFrame {
    const text = this.#decoder.decode(head.subarray(0, TIME_LENGTH));
    let flags = 0;
    for (let at = TIME_LENGTH; at < KEY_FRAME_OFFSET; at++) flags = flags * 256 + (head[at] ?? 0);
    return {
      time: new Date(WHOLE_TIME.exec(text)?.[0] ?? Number.NaN),
      flags,
      isIframe: head[KEY_FRAME_OFFSET] === 1,
      data,
    };
  }
}

/** The first bytes of the SEI, without those that H.264 puts between zeros. What is missing stays zero. */
function unescapeSei(message: Uint8Array): Uint8Array {
  const sei = new Uint8Array(SEI_RBSP_LENGTH);
  let length = 0;
  for (let at = SEI_OFFSET; at < message.length && length < SEI_RBSP_LENGTH; ) {
    const isAtZeros = message[at] === 0 && message[at + 1] === 0;
    if (isAtZeros && message[at + 2] === 0 && message[at + 3] === 1) break;
    if (isAtZeros && message[at + 2] === 3) {
      length += 2;
      at += 3;
    } else {
      sei[length++] = message[at++] ?? 0;
    }
  }
  return sei;
}
