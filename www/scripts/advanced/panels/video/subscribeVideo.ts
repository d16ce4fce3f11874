import type { PublicationCallback, Topic } from '../../../api-v2/channel/Subscription';
import type { Camera } from '../../../api-v2/video/Camera';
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
  const { websocket } = server.service;
  const owner = source === 'live' ? server : server.withSession(source.searchId);
  const hear: PublicationCallback = (...publication) => signal.aborted || onFrame(...publication);
  const subscription = await websocket.subscribe(topic, owner, hear, undefined, [camera]);
  // The socket may be gone, and the subscription with it.
  const release = () => void websocket.unsubscribe(subscription, false).catch(() => {});
  if (signal.aborted) release();
  else signal.addEventListener('abort', release, { once: true });
}
