/*
 * Ties a push subscription to one analytic rule and to the server it belongs to. The base class
 * runs the request and keeps the state, and calls `send` to put the question to the rule.
 */
import * as KZWEB2 from '../../../api-v2';
import { PushNotificationTypes } from '../../types/PushNotificationTypes';
import { Subscription } from './Subscription';

/** The notifications about one analytic rule. */
export class AnalyticSubscription extends Subscription {
  readonly type = PushNotificationTypes.analyticRule;
  protected readonly subject = 'analytic rule';
  readonly server: KZWEB2.Server;
  /** What the web service is asked about. */
  #asked: KZWEB2.AnalyticRule;

  constructor(
    readonly rule: KZWEB2.AnalyticRule,
    id: string,
  ) {
    const { server } = rule;
    // Checked before `super`, which needs the server's service.
    if (!server) throw new Error('The rule belongs to no recorder.');
    super(server.service, id);
    this.server = server;
    this.#asked = rule;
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

  override keepLogin(): void {
    // Later requests go through a rule built on a snapshot of the server, while `rule` and
    // `server` stay the objects that callers were given.
    this.#asked = new KZWEB2.AnalyticRule(this.server.snapshot(), this.rule.id, this.rule.deviceId);
  }

  protected override send(
    method: 'subscribe' | 'unsubscribe',
    callback: KZWEB2.Callback,
    clientId: string,
  ): void {
    if (method === 'subscribe') this.#asked.pushNotificationSubscribe(callback, clientId);
    else this.#asked.pushNotificationUnsubscribe(callback, clientId);
  }
}
