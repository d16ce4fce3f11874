/*
 * Hands the steering calls to the site's broker, turning lists of byte values into buffers on the
 * way.
 */
import type { Site } from '../Site';
import type { ChannelSteering } from './ChannelSteering';

export const steerChannel = ({ broker }: Site): ChannelSteering => ({
  setBroker: (behaviour) => broker.behave(behaviour),
  cutBroker: () => broker.cut(),
  brokerSockets: () => broker.sockets(),
  sendFromBroker: (message) => broker.send(typeof message === 'string' ? message : Buffer.from(message)),
  // Without a blob, `undefined` is passed on, since `Buffer.from` would throw on it.
  publish: (topic, args, blob) => broker.publish(topic, args, blob && Buffer.from(blob)),
});
