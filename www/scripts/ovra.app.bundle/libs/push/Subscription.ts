import type * as KZWEB2 from '../../../api-v2';
import { describeFailure } from '../../../api-v2/request/answers';
import errorTexts, {
  PushNotificationError,
  type PushNotificationType,
} from '../../types/PushNotificationTypes';
import { Logger } from '../Logger';

export const logger = Logger.getLogger('Push Notifications');

/** What a web service sends push notifications about, or is to. */
export abstract class Subscription {
  abstract readonly type: PushNotificationType;
  /** What the notifications are about, in the log's words. */
  protected abstract readonly subject: string;
  /** Whether the web service has been asked and has yet to answer. */
  pending = false;
  #isActive = false;

  /**
   * @param id the subscription key
   * @param service the web service that sends the notifications
   */
  constructor(
    readonly service: KZWEB2.Service,
    readonly id: string,
  ) {}

  /** Asks the web service. */
  protected abstract send(
    method: 'subscribe' | 'unsubscribe',
    callback: KZWEB2.Callback,
    clientId: string,
  ): void;

  /** @returns ends when the web service has taken the subscription, and is rejected with a text when it hasn't */
  async subscribe(clientId: string): Promise<void> {
    logger.debug(`Subscribing to ${this.subject}`);
    this.pending = true;
    const isDone = await this.#ask('subscribe', clientId);
    this.pending = false;
    if (!isDone) throw errorTexts[PushNotificationError.subscribe];
    this.setActive(true);
    logger.debug(`Subscribed to ${this.subject}`);
  }

  /** @returns ends when the web service has dropped the subscription, and is rejected with a text when it hasn't */
  async unsubscribe(clientId: string): Promise<void> {
    if (!(await this.#ask('unsubscribe', clientId))) throw errorTexts[PushNotificationError.unsubscribe];
    this.setActive(false);
    logger.debug(`Unsubscribed from ${this.subject}`);
  }

  /** Keeps the present log-in for what must still arrive when the recorder has none. */
  keepLogin(): void {}

  setActive(isActive: boolean): void {
    logger.debug('setting the active state to', isActive);
    this.#isActive = isActive;
  }

  /** Whether notifications come. A stored subscription counts as active from the start. */
  getActive(): boolean {
    return this.#isActive;
  }

  getType(): PushNotificationType {
    return this.type;
  }

  getId(): string {
    return this.id;
  }

  getService(): KZWEB2.Service {
    return this.service;
  }

  #ask(method: 'subscribe' | 'unsubscribe', clientId: string): Promise<boolean> {
    return new Promise((resolve) => {
      const take = (status: KZWEB2.ResponseStatus) => {
        if (!status.success)
          logger.error(`${method}: ${this.subject}`, this.service.name, describeFailure(status));
        resolve(status.success);
      };
      this.send(method, take, clientId);
    });
  }
}
