import type * as KZWEB2 from '../../../api-v2';
import { describeFailure } from '../../../api-v2/request/answers';
import { addFarewell } from '../../actions/farewells';
import { watchUse } from '../../actions/outdatedCalls';
import PushNotificationsActions from '../../actions/PushNotificationsActions';
import { dismissPushClient, untilDismissed } from '../../actions/pushClients';
import { logger, type Subscription } from '../../libs/push/Subscription';
import ApplicationStore from '../../stores/ApplicationStore';
import PushNotificationsStore from '../../stores/PushNotificationsStore';
import errorTexts, {
  type PushClient,
  PushNotificationError,
  type PushRegistration,
} from '../../types/PushNotificationTypes';
import { getServiceKey } from '../../types/StoreUtils';
import { chooseStep, type Situation, type Step } from './chooseStep';

const { subscribed, unsubscribed, setClient, removeClient } = PushNotificationsActions;

/** Brings a web service in line with what the user wants: one request at a time, and after each answer it looks again. */
export class PushClientUpkeep {
  /** A restored backup brings another object for the same web service, with a log-in of its own. */
  service: KZWEB2.Service;
  readonly #key: string;
  #isCheckDue = true;
  /**
   * Whether this was made sure of just now, so that a refusal means what it says. After something was taken, the web
   * service may have restarted.
   */
  #isChecked = false;
  /** What the web service has taken under the present id and token. */
  #taken = new WeakSet<Subscription>();
  /** What was stored, and has been refused since the device was registered last. */
  #refused = new WeakSet<Subscription>();
  #work: Promise<void> | undefined;
  /** Whether a request has failed while the application was put aside or closed. The next log-in goes on from there. */
  #isCutOff = false;

  constructor(service: KZWEB2.Service) {
    this.service = service;
    this.#key = getServiceKey(service);
  }

  /** Does what there is to do. The log-in to a recorder lasts until what ends on it has ended. */
  proceed(): void {
    if (!this.#work && this.#findNext()) this.#work = this.#run();
    if (this.#work) for (const { id } of this.#getSituation().ending) addFarewell(id, this.#work);
  }

  /** Tries anew what has failed. */
  tryAgain(): void {
    this.#refused = new WeakSet();
    this.proceed();
  }

  /** The same, and first makes sure that the web service still knows this device. */
  checkAgain(): void {
    this.#isCheckDue = true;
    this.tryAgain();
  }

  async #run(): Promise<void> {
    await Promise.resolve(); // whoever has called may be in a dispatch
    this.#isChecked = this.#isCutOff = false;
    try {
      let step = this.#findNext();
      while (step && !this.#isCutOff) {
        await this.#take(step);
        step = this.#findNext();
      }
    } finally {
      this.#work = undefined;
    }
  }

  #findNext(): Step | undefined {
    return chooseStep(this.#getSituation());
  }

  #getSituation(): Situation {
    const { registration, clients, subscriptions, ending } = PushNotificationsStore.getState();
    const client = clients[this.#key];
    const isTaken = (subscription: Subscription) =>
      client?.registration !== undefined && this.#taken.has(subscription);
    const listOwn = (all: Readonly<Record<string, Subscription>>) =>
      Object.values(all).filter(({ service }) => getServiceKey(service) === this.#key);
    return {
      registration,
      client,
      isCheckDue: this.#isCheckDue,
      wanted: listOwn(subscriptions),
      ending: listOwn(ending),
      hasUnlisted: PushNotificationsStore.isNotifiedUnlisted(this.service),
      isSettled: (subscription) => isTaken(subscription) || this.#refused.has(subscription),
    };
  }

  async #take(step: Step): Promise<void> {
    switch (step.kind) {
      case 'register':
        return this.#register(step.registration);
      case 'renewToken':
        return this.#renewToken(step.client, step.registration);
      case 'unregister':
        return this.#unregister(step.client);
      case 'subscribe':
        return this.#subscribe(step.subscription, step.client);
      case 'unsubscribe':
        return this.#unsubscribe(step.subscription, step.client);
      case 'drop':
        return unsubscribed(step.subscription);
    }
  }

  async #register(registration: PushRegistration): Promise<void> {
    await untilDismissed(this.#key);
    this.#isCheckDue = false;
    this.#isChecked = true;
    const isStillInUse = watchUse(this.service);
    const asked = this.service.snapshot();
    logger.debug('Registering the web service');
    const heard = askForId(asked, (done) =>
      asked.pushNotification.registerClient(done, registration.type, registration.id),
    ).then(async (id) => {
      // Nobody else would end it.
      if (id && !isStillInUse()) await dismissPushClient({ service: asked, id });
      return id;
    });
    addFarewell(`${this.#key}|push`, heard);
    const id = await heard;
    if (!isStillInUse()) return;

    const before = PushNotificationsStore.getState().clients[this.#key];
    if (id) {
      logger.debug('Registered web service');
      if (id !== before?.id || !before.registration) this.#taken = new WeakSet();
      this.#refused = new WeakSet();
      setClient({ service: this.service, id, registration });
      if (before && before.id !== id) await dismissPushClient(before);
    } else if (!this.#doubt()) {
      if (before) setClient({ ...before, registration: undefined });
      this.#giveUp(errorTexts[PushNotificationError.register]);
    }
  }

  async #renewToken(client: PushClient, registration: PushRegistration): Promise<void> {
    const id = await askForId(this.service, (done) =>
      this.service.pushNotification.updateClientToken(done, client.id, registration.id),
    );
    this.#taken = new WeakSet();
    if (client !== PushNotificationsStore.getState().clients[this.#key]) return;
    setClient({ ...client, registration: id ? registration : undefined });
  }

  async #unregister(client: PushClient): Promise<void> {
    if (PushNotificationsStore.isSharedClient(client)) return removeClient(client);
    const isDone = await new Promise<boolean>((resolve) =>
      this.service.pushNotification.unregisterClient(({ success }) => resolve(success), client.id),
    );
    if (isDone) logger.debug('Unregistered web service');
    removeClient(client, isDone ? undefined : errorTexts[PushNotificationError.unregister]);
  }

  async #subscribe(subscription: Subscription, { id }: PushClient): Promise<void> {
    const failure = await failureOf(subscription.subscribe(id));
    if (failure && this.#doubt()) return;
    if (failure) return this.#refuse(subscription, failure);
    this.#isChecked = false;
    this.#taken.add(subscription);
    subscribed(subscription);
  }

  async #unsubscribe(subscription: Subscription, { id }: PushClient): Promise<void> {
    const failure = await failureOf(subscription.unsubscribe(id));
    if (failure && this.#doubt()) return;
    if (!failure) {
      this.#isChecked = false;
      this.#taken.delete(subscription);
    }
    unsubscribed(subscription, failure);
  }

  /**
   * Tells whether a failure is no refusal: a web service that has restarted doesn't know this device, and whoever leaves the
   * application cuts off its requests.
   */
  #doubt(): boolean {
    this.#isCutOff = ApplicationStore.isAppPaused();
    this.#isCheckDue ||= this.#isCutOff || !this.#isChecked;
    return this.#isCheckDue;
  }

  /** One that was never active is given up, and the user may want the very same again. */
  #refuse(subscription: Subscription, errorText: string): void {
    if (subscription.getActive()) this.#refused.add(subscription);
    subscribed(subscription, errorText);
  }

  /** Without an id, nothing can be said about any subscription until the next log-in, or until the user wants another. */
  #giveUp(errorText: string): void {
    const { wanted, ending } = this.#getSituation();
    for (const subscription of wanted) this.#refuse(subscription, errorText);
    for (const subscription of ending) unsubscribed(subscription, errorText);
  }
}

/** The text with which a subscription's request is rejected, if it is. */
const failureOf = (request: Promise<void>): Promise<string | undefined> =>
  request.then(
    () => undefined,
    (errorText: string) => errorText,
  );

const askForId = (
  { name }: KZWEB2.Service,
  ask: (done: KZWEB2.Callback<[clientId: string]>) => void,
): Promise<string | undefined> =>
  new Promise((resolve) =>
    ask((status, clientId) => {
      if (!status.success) logger.error('register this device', name, describeFailure(status));
      resolve(clientId);
    }),
  );
