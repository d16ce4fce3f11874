import type { Subscription } from '../../api-v2/channel/Subscription';
import { websocketErrorCodes } from '../../api-v2/head/channelTypes';

/** Milliseconds until a subscription is ended that couldn't be while the socket was cut. */
const RETRY_DELAY = 1000;

/**
 * Ends a subscription, also one whose socket is cut at the moment: the next socket would renew it, for nobody.
 *
 * @param acknowledge whether the web service is to confirm it
 */
export async function endSubscription(subscription: Subscription, acknowledge?: boolean): Promise<void> {
  const channel = subscription.server?.service.websocket;
  const isCut = await channel?.unsubscribe(subscription, acknowledge).then(
    () => false,
    ({ errorCode }) => errorCode === websocketErrorCodes.connectionLost, // otherwise there is nothing to end any more
  );
  if (isCut) setTimeout(() => void endSubscription(subscription, acknowledge), RETRY_DELAY);
}
