import { Logger } from './log';
import type { MessageArguments, MessageName } from './messages';

const logger = Logger.getLogger('Messages');

type Handler<Name extends MessageName> = (...args: MessageArguments<Name>) => unknown;
type AnyHandler = (...args: readonly unknown[]) => unknown;

/** What `subscribe` gives, and `unsubscribe` takes. */
export type Subscribed = { readonly name: MessageName; readonly handler: AnyHandler };

const subscriptions = new Map<MessageName, Subscribed[]>();

type Publication = readonly [name: MessageName, args: readonly unknown[]];

/** What has been published since each part was made whose code has yet to come, which it may never do. */
const missed = new Set<Publication[]>();

/** So many of them are kept, the latest ones. */
export const MOST_MISSED = 1000;

/**
 * Delivers a message to whoever has subscribed it, in the order of their subscriptions, and returns when the last one has
 * returned. Who subscribes during the delivery doesn't get it, and who unsubscribes isn't called any more.
 */
export function publish<Name extends MessageName>(name: Name, ...args: MessageArguments<Name>): void {
  for (const publications of missed) {
    if (publications.push([name, args]) > MOST_MISSED) publications.shift();
  }
  deliver([name, args]);
}

function deliver([name, args]: Publication, earlier: readonly Subscribed[] = []): void {
  for (const subscription of [...(subscriptions.get(name) ?? [])]) {
    if (earlier.includes(subscription) || !subscriptions.get(name)?.includes(subscription)) continue;
    try {
      subscription.handler(...args);
    } catch (error) {
      reportFailure(name, error);
    }
  }
}

/**
 * For a part whose code has yet to come: the returned function calls what makes it, and whatever subscribes there then hears all
 * that has been published since now.
 */
export function awaitPart(): (make: () => void) => void {
  const publications: Publication[] = [];
  missed.add(publications);
  return (make) => {
    missed.delete(publications);
    const earlier = [...subscriptions.values()].flat();
    make();
    for (const publication of publications) deliver(publication, earlier);
  };
}

/** @param signal ends the subscription when it is aborted */
export function subscribe<Name extends MessageName>(
  name: Name,
  handler: Handler<Name>,
  signal?: AbortSignal,
): Subscribed {
  const subscription: Subscribed = { name, handler: handler as AnyHandler };
  if (signal?.aborted) return subscription;
  subscriptions.set(name, [...(subscriptions.get(name) ?? []), subscription]);
  signal?.addEventListener('abort', () => unsubscribe(subscription), { once: true });
  return subscription;
}

export function unsubscribe(subscription: Subscribed): void {
  const others = subscriptions.get(subscription.name)?.filter((other) => other !== subscription) ?? [];
  if (others.length > 0) subscriptions.set(subscription.name, others);
  else subscriptions.delete(subscription.name);
}

/** How many subscriptions there are, so that tests can see whether any is left behind. */
export const countSubscriptions = (): number =>
  [...subscriptions.values()].reduce((sum, { length }) => sum + length, 0);

/**
 * Tells of a handler that has failed, as the browser tells of an uncaught error, while the others go on. The text of the
 * error is left out: it may quote the message's arguments, and those may hold a password.
 */
function reportFailure(name: MessageName, error: unknown): void {
  const kind = error instanceof Error ? error.name : typeof error;
  const frames = (error instanceof Error && error.stack?.match(/^ +at .*$|^.*@.*:\d+:\d+$/gm)) || [];
  const failure = new Error(`A handler of the message ${name} has failed: ${kind}.`);
  failure.stack = [`${failure.name}: ${failure.message}`, ...frames].join('\n');
  logger.error(failure.message, frames.join('\n'));
  reportError(failure);
}
