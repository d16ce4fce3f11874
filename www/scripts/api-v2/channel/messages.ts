import { protocolMessageType, protoFlags } from '../head/channelTypes';
import { createUuid } from './uuid';

/** What a frame's flags say, apart from how its data is written. */
export class ProtocolFlags {
  /**
   * @param ack whether the sender wants an answer
   * @param version from 0 to 7
   */
  constructor(
    public ack = false,
    public isBinary = false,
    public isBigEndian = false,
    public version = 0,
  ) {}

  bitmask(): number {
    return (
      (this.ack ? protoFlags.ackBitmask : 0) |
      (this.isBinary ? protoFlags.binaryBitmask : 0) |
      (this.isBigEndian ? protoFlags.bigEndianBitmask : 0) |
      ((this.version & 7) << 5)
    );
  }

  setFromBitmask(bitmask: number): void {
    this.ack = (bitmask & protoFlags.ackBitmask) !== 0;
    this.isBinary = (bitmask & protoFlags.binaryBitmask) !== 0;
    this.isBigEndian = (bitmask & protoFlags.bigEndianBitmask) !== 0;
    this.version = (bitmask >> 5) & 7;
  }
}

/** The head of a frame, without its lengths. */
export type MarshalledHeader = {
  /** One of `protocolMessageType`. */
  request: number;
  /** A UUID; an answer has that of its request. */
  rid: string;
  topic: string;
  flags: number;
  subProtocol: number;
  subProtocolFlags: number;
};

/** A message as it goes into a frame and comes out of it. */
export type MarshalledMessage = {
  header: MarshalledHeader;
  payload: unknown;
  /** Only of a message that is sent: one that has come has it in its payload. */
  blob?: Uint8Array;
};

export class ProtocolHeader {
  constructor(
    public requestId = createUuid(),
    public topic = '',
    public messageType: number = protocolMessageType.subscribe,
    public flags = new ProtocolFlags(),
  ) {}

  marshal(): MarshalledHeader {
    const { requestId: rid, topic, messageType: request, flags } = this;
    return { request, rid, topic, flags: flags.bitmask(), subProtocol: 0, subProtocolFlags: 0 };
  }
}

export class SubscribeMessage {
  /** @param requestedSid the id that the subscription had on an earlier connection, and is to have again */
  constructor(
    readonly hdr: ProtocolHeader,
    readonly requestedSid = '',
  ) {
    hdr.messageType = protocolMessageType.subscribe;
  }

  marshal(): MarshalledMessage {
    const options = this.requestedSid ? { requestedSID: this.requestedSid } : {};
    return { header: this.hdr.marshal(), payload: { options } };
  }
}

export class UnsubscribeMessage {
  constructor(
    readonly hdr: ProtocolHeader,
    readonly subscriptionId: string,
  ) {
    hdr.messageType = protocolMessageType.unsubscribe;
  }

  marshal(): MarshalledMessage {
    return { header: this.hdr.marshal(), payload: { subscriptionId: this.subscriptionId } };
  }
}
