import { delay } from 'es-toolkit';
import { createUuid } from '../../../api-v2/channel/uuid';
import type {
  PhoneShell,
  PushBridge,
  PushEvents,
  PushedNotification,
  PushOptions,
  PushPlugin,
} from '../phoneShell';

type Listener = { type: string; tell: () => void };

/** What lies around the push network: an application that the phone may put aside, and the phone's own network. */
type Phone = { pause(): void; resume(): void; shell: Pick<PhoneShell, 'connection'> };

/** Milliseconds until a question is answered, be it by the phone itself, since the user has refused before. */
const ANSWER_TIME = 300;

/** A push network that works, with all that the phone has of it. */
export class FakePush implements PushBridge {
  /** By what the network knows the phone. */
  token: string = createUuid();
  /** Whether the phone can register. */
  isReachable = true;
  /** The user is asked once, and can change their mind in the system's settings. */
  permission: 'notAsked' | 'given' | 'refused' = 'given';
  /** Whether Android reports a refusal, as an error like any other. An iPhone never does. */
  tellsRefusal = true;
  /** What the application has asked for, once it has registered. */
  options?: PushOptions;
  /** The number beside the application's icon. */
  badge = 3;
  /** Hears that the phone removes all notifications that nobody has opened yet. */
  onRemoval: () => void = () => undefined;
  /** What came of each kind, until somebody has heard it. */
  readonly #untold: { [Type in keyof PushEvents]: PushEvents[Type][] } = {
    registration: [],
    notification: [],
    error: [],
  };
  readonly #listeners = new Set<Listener>();
  readonly #phone: Phone;

  constructor(phone: Phone) {
    this.#phone = phone;
  }

  init(options: PushOptions): PushPlugin {
    this.options = options;
    if ('android' in options && options.android.clearNotifications !== false) this.onRemoval();
    if (this.permission === 'given') this.#register();
    else void ('ios' in options ? this.#askOnIphone() : this.#askOnAndroid());
    return {
      on: (type, onEvent) => {
        const tell = () => {
          for (const event of this.#untold[type].splice(0)) onEvent(event);
        };
        const listener = { type, tell };
        this.#listeners.add(listener);
        this.#tellSoon(type);
        return () => void this.#listeners.delete(listener);
      },
      setApplicationIconBadgeNumber: (onSuccess, _onFailure, count) => {
        this.badge = Math.max(count, 0);
        if (count === 0) this.onRemoval();
        onSuccess();
      },
    };
  }

  #register(): void {
    const isOffline = this.#phone.shell.connection?.type === 'none';
    if (this.isReachable && !isOffline) this.setToken(this.token);
    else this.fail();
  }

  /** The application is put aside each time, also where the phone answers for a user who has refused before. */
  async #askOnAndroid(): Promise<void> {
    await delay(0);
    this.#phone.pause();
    await this.#answer();
    this.#phone.resume();
    if (this.permission !== 'refused') this.#register();
    else if (this.tellsRefusal) this.fail('The user allows no notifications.');
  }

  /** The application stays in front, and never hears of a refusal. */
  async #askOnIphone(): Promise<void> {
    await this.#answer();
    if (this.permission === 'given') this.#register();
  }

  async #answer(): Promise<void> {
    await delay(ANSWER_TIME);
    if (this.permission === 'notAsked') this.permission = 'given';
  }

  /** The network gives the phone a token, be it another one. */
  setToken(token: string): void {
    this.token = token;
    this.#untold.registration.push({ registrationId: token });
    this.#tellSoon('registration');
  }

  /** Hands a notification to the application, in the very form in which it came. */
  notify(notification: PushedNotification): void {
    this.#untold.notification.push(notification);
    this.#tellSoon('notification');
  }

  /** The plug-in reports that something has gone wrong. */
  fail(message = 'The push network cannot be reached.'): void {
    this.#untold.error.push({ message });
    this.#tellSoon('error');
  }

  /** A plug-in calls back from outside, never while the application is calling it. */
  #tellSoon(type: keyof PushEvents): void {
    setTimeout(() => {
      for (const listener of this.#listeners) if (listener.type === type) listener.tell();
    });
  }
}
