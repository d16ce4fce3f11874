/** How the broker of the subscription channel differs from one that does as it is asked. */
export type BrokerBehaviour = {
  /** Confirmations are held back until this is over. Whatever they confirm is done. */
  holdsConfirmations?: boolean;
  /** A subscription gets a new id, also where it had one before. */
  givesOtherIds?: boolean;
  /** Every socket is accepted and closed. */
  closesAtOnce?: boolean;
};

/** A client's socket of the subscription channel. Times are in milliseconds since 1970. */
export type BrokerSocket = {
  openedAt: number;
  closedAt?: number;
  /** Each topic ends in the session that it belongs to. */
  subscriptions: { id: string; topic: string }[];
};

/** The subscription channel. */
export type ChannelSteering = {
  /** Changes how the broker behaves, in what is named. */
  setBroker(behaviour: BrokerBehaviour): void;
  /** Closes every socket of the subscription channel, and nothing else. */
  cutBroker(): void;
  /** All sockets of the subscription channel so far, oldest first. */
  brokerSockets(): BrokerSocket[];
  /** Sends bytes or a text on every socket of the subscription channel, as they are. */
  sendFromBroker(message: readonly number[] | string): void;
  /** Publishes on a topic without its session, such as "motion" or "videoJPEG.771", to everyone who has it. */
  publish(topic: string, args: readonly unknown[], blob?: readonly number[]): void;
};
