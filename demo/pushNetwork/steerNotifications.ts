/*
 * Lets notifications be steered: it lists a site's push clients, sends to a token, and turns FCM
 * on or off.
 */
import type { Site } from '../Site';
import type { NotificationSteering } from './NotificationSteering';
import { pushNetwork } from './PushNetwork';

export const steerNotifications = (site: Site): NotificationSteering => ({
  pushClients: () => site.pushClients.list(),
  notify: (token, notification) => pushNetwork.send(token, notification),
  refuseFcm(isRefusing) {
    site.hasFcm = !isRefusing;
  },
});
