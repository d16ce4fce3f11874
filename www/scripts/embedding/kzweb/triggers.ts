import { listIn, type Reply } from './replies';
import { askForList, type Callback, NO_CONFIGURATION, pairs, sendCommand } from './requests';
import { idOf, isServer, keyFor, type ServerOrId } from './Server';
import { askOtherSite, createHandler, requireCallback } from './scriptCalls';

type TriggerEntry = { id: number; name: string; state: number };

const NO_TIMER = -1;

/** A soft trigger of a recorder. */
export class Trigger {
  name = 'unnamed';
  id = -1;
  server: string | number = '-1';
  /** 0: off, 1: on, -1: not known. */
  state = -1;
  timer = NO_TIMER;

  set(server: ServerOrId, id: number, name: string, state: number): void {
    this.server = isServer(server) ? idOf(server) : server;
    this.id = id;
    this.name = name;
    this.state = state;
  }

  /** Switches it, to the given state or to the other one. What is on must be told so again and again. */
  toggle(state: number = this.state === 0 ? 1 : 0): number {
    this.state = state;
    const command = { s: this.server, tid: this.id, state: state === 0 ? 'off' : 'on' };
    const key = keyFor(this.server);
    if (kzweb.targetHost !== -1) {
      kzweb.XSSPost(kzweb.targetHost + kzweb.triggerURL, command);
      return 2;
    }
    sendCommand(kzweb.triggerURL, { ...command, ...key });
    this.#keepOn(state);
    return state;
  }

  #keepOn(state: number): void {
    if (state === 1 && this.timer === NO_TIMER) {
      this.timer = window.setInterval(() => this.toggle(1), kzweb.triggerRate);
    } else if (state === 0) {
      clearInterval(this.timer);
      this.timer = NO_TIMER;
    }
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
