/*
 * Keeps a list of remote servers in memory, together with the port and state of a listener that is
 * only recorded here. Adding and changing check the identifier before they touch the list, so a
 * refused call leaves it as it was. Entries are found again by the number they got when they were
 * added.
 */
import { Refusal } from '../Refusal';
import type { Dealings } from './accounts';

export type RemoteServerSettings = Dealings & { identifier: string };
export type RemoteServer = RemoteServerSettings & { id: number };

/** The recorders that may connect to the web service by themselves. None ever does. */
export class RemoteServers {
  isListening = false;
  port = 35_111;
  #list: RemoteServer[] = [];
  /**
   * Grows with each addition and isn't reset with the list, so no id comes back: after 1 and 2
   * were added and 2 was deleted, the next one is 3.
   */
  #added = 0;

  list(): readonly RemoteServer[] {
    return this.#list;
  }

  add(settings: RemoteServerSettings): RemoteServer {
    this.#requireFreeIdentifier(settings);
    this.#added += 1;
    const server = { ...settings, id: this.#added };
    this.#list.push(server);
    return server;
  }

  change(id: string | null, settings: RemoteServerSettings): void {
    const server = this.#find(id);
    // The entry itself is left out of the comparison, or it could not be saved with its identifier
    // unchanged.
    this.#requireFreeIdentifier(settings, server);
    Object.assign(server, settings);
  }

  delete(id: string | null): void {
    const server = this.#find(id);
    this.#list = this.#list.filter((other) => other !== server);
  }

  restoreDefaults(): void {
    this.#list = [];
    this.isListening = false;
    this.port = 35_111;
  }

  #find(id: string | null): RemoteServer {
    const server = this.#list.find((listed) => `${listed.id}` === id);
    if (!server) throw new Refusal('There is no such remote server');
    return server;
  }

  #requireFreeIdentifier({ identifier }: RemoteServerSettings, own?: RemoteServer): void {
    if (!identifier) throw new Refusal('A remote server needs an identifier');
    const isTaken = this.#list.some((other) => other !== own && other.identifier === identifier);
    if (isTaken) throw new Refusal('There is a remote server of this identifier already');
  }
}
