import type { PublicationCallback, Topic } from '../../../api-v2/channel/Subscription';
import type { Camera } from '../../../api-v2/video/Camera';
import { endSubscription } from '../../systems/endSubscription';
import type { VideoSource } from './VideoItem';

/**
 * Has the web service push the frames of a camera, until the signal aborts. Rejects when it doesn't. A recording comes under
 * the session of its search.
 */
export async function subscribeVideo(
  topic: Topic,
  camera: Camera,
  source: VideoSource,
  onFrame: PublicationCallback,
  signal: AbortSignal,
): Promise<void> {
  const { server } = camera;
  const owner = source === 'live' ? server : server.withSession(source.searchId);
  const hear: PublicationCallback = (...publication) => signal.aborted || onFrame(...publication);
  const subscription = await server.service.websocket.subscribe(topic, owner, hear, undefined, [camera]);
  const release = () => void endSubscription(subscription, false);
  if (signal.aborted) release();
  else signal.addEventListener('abort', release, { once: true });
}
