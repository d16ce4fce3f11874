import { keepCalling } from '@brinmoor/chain/keepCalling';
import { listIn, type Reply } from './replies';
import { askForList, type Callback, NO_CONFIGURATION, pairs, sendCommand } from './requests';
import { idOf, isServer, keyFor, recorderOf, type ServerOrId } from './Server';
import { askOtherSite, createHandler, requireCallback } from './scriptCalls';

type TriggerEntry = { id: number; name: string; state: number };

/**
 * What ends the repetition that holds a trigger on, by its recorder and id. A recorder's next list brings other objects for
 * the same triggers, and the next log-in another session: each of them can end what another has begun.
 */
const holds = new Map<string, () => void>();

/** A soft trigger of a recorder. */
export class Trigger {
  name = 'unnamed';
  id = -1;
  server: string | number = '-1';
  /** 0: off, 1: on, -1: not known. */
  state = -1;

  /** -1 unless the trigger is held on. Browsers give no timer the number 0, so that a page which clears it ends no other. */
  get timer(): number {
    return holds.has(this.#key) ? 0 : -1;
  }

  get #key(): string {
    return `${recorderOf(this.server)}/${this.id}`;
  }

  set(server: ServerOrId, id: number, name: string, state: number): void {
    this.server = isServer(server) ? idOf(server) : server;
    this.id = id;
    this.name = name;
    this.state = state;
  }

  /** Switches it, to the given state or to the other one. What is on must be told so again and again. */
  toggle(state: number = this.state === 0 ? 1 : 0): number {
    this.state = state;
    this.#endHold(); // its session may have ended
    const { server } = this;
    const command = { s: server, tid: this.id, state: state === 0 ? 'off' : 'on' };
    if (kzweb.targetHost !== -1) {
      keyFor(server); // throws where none is known
      kzweb.XSSPost(kzweb.targetHost + kzweb.triggerURL, command);
      return 2;
    }
    const send = () => sendCommand(kzweb.triggerURL, { ...command, ...keyFor(server) });
    send();
    if (state === 1) holds.set(this.#key, keepCalling(send, kzweb.triggerRate));
    return state;
  }

  #endHold(): void {
    holds.get(this.#key)?.();
    holds.delete(this.#key);
  }
}

export function getTriggers(server: ServerOrId, callback?: Callback): Trigger[] | 2 | -1 {
  const s = idOf(server);
  if (kzweb.targetHost !== -1) {
    requireCallback(callback);
    const path = `${kzweb.triggerURL}?${pairs({ s, ...keyFor(server) })}`;
    return askOtherSite('processTriggers', path, callback, { server });
  }
  const read = (reply: Reply): [Trigger[]] => [createTriggers(reply, server)];
  return askForList(`${kzweb.triggerURL}?${pairs({ s })}`, callback, read, NO_CONFIGURATION);
}

export const processTriggers = createHandler((reply, { server }) => [
  createTriggers(reply, server as ServerOrId), // as the call has left it
]);

const createTriggers = (reply: Reply, server: ServerOrId): Trigger[] =>
  listIn<TriggerEntry>(reply, 'Triggers').map(({ id, name, state }) => {
    const trigger = new kzweb.Trigger();
    trigger.set(server, id, name, state);
    return trigger;
  });
