import { publish, subscribe } from '../core/bus';

/** Keeps what the user is looking at in the page's address, and brings it back from there. Published as `hash`. */
export class HashController {
  constructor() {
    subscribe('parseUrlHash', () => publish('hashDataParsed', false)); // no address is read yet
  }
}
