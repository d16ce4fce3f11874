/**
 * The frames of the subscription channel, as the web service writes and reads them. Clients have a coder of their own:
 * where the two differ, one of them is wrong.
 */

export type ChannelFrame = {
  /** One of `protocolMessageType`. */
  type: number;
  flags: number;
  /** Of the request, in hexadecimal digits. */
  id: string;
  topic: string;
  data: unknown;
  blob?: Buffer;
};

const HEAD = 32;

export function writeFrame({ type, flags, id, topic, data, blob = Buffer.alloc(0) }: ChannelFrame): Buffer {
  const topicBytes = Buffer.from(topic);
  const dataBytes = Buffer.from(JSON.stringify(data));
  const head = Buffer.alloc(HEAD);
  head.writeUInt8(type, 0);
  head.writeUInt16BE(flags, 1);
  head.write(id, 6, 'hex');
  head.writeUInt16BE(topicBytes.length, 22);
  head.writeUInt32BE(dataBytes.length, 24);
  head.writeUInt32BE(blob.length, 28);
  return Buffer.concat([head, topicBytes, dataBytes, blob]);
}

/** Takes no frame that isn't exactly as long as it says. */
export function readFrame(frame: Buffer): ChannelFrame {
  const dataAt = HEAD + frame.readUInt16BE(22);
  const blobAt = dataAt + frame.readUInt32BE(24);
  if (frame.length !== blobAt + frame.readUInt32BE(28)) throw new RangeError('The lengths of a frame lie.');
  return {
    type: frame.readUInt8(0),
    flags: frame.readUInt16BE(1),
    id: frame.toString('hex', 6, 22),
    topic: frame.toString('utf8', HEAD, dataAt),
    data: JSON.parse(frame.toString('utf8', dataAt, blobAt)),
    blob: frame.subarray(blobAt),
  };
}
