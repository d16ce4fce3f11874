import type * as KZWEB2 from '../../../api-v2';
import { PushNotificationTypes } from '../../types/PushNotificationTypes';
import { Subscription } from './Subscription';

/** The notifications about one analytic rule. */
export class AnalyticSubscription extends Subscription {
  readonly type = PushNotificationTypes.analyticRule;
  readonly server: KZWEB2.Server;

  constructor(
    readonly rule: KZWEB2.AnalyticRule,
    id: string,
  ) {
    const { server } = rule;
    if (!server) throw new Error('The rule belongs to no recorder.');
    super(server.service, id);
    this.server = server;
  }

  getServer(): KZWEB2.Server {
    return this.server;
  }

  getRule(): KZWEB2.AnalyticRule {
    return this.rule;
  }

  getRuleName(): string {
    return this.rule.name;
  }

  getRuleId(): number {
    return this.rule.id;
  }

  protected override send(
    method: 'subscribe' | 'unsubscribe',
    callback: KZWEB2.Callback,
    clientId: string,
  ): void {
    if (method === 'subscribe') this.rule.pushNotificationSubscribe(callback, clientId);
    else this.rule.pushNotificationUnsubscribe(callback, clientId);
  }
}
