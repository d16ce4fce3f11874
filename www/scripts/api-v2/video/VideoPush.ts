import { administer } from '../admin/administer';
import { VideoPushApplications } from '../head/mediaTypes';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
import type { VideoPushMessage } from './VideoPushMessage';
import { VideoPushTarget } from './VideoPushTarget';

/**
 * Makes this client known as a display to which others push views and tours, and pushes to other displays. Every web
 * service has one. The recorders of a request all belong to that web service, and there is at least one.
 */
export class VideoPush {
  /** The registration that the web service has confirmed last. Received messages name it as their target. */
  registration = new VideoPushTarget();

  /**
   * @param guid names this client; sending and receiving need it
   * @param id this client as a target, as the web service numbers it
   */
  constructor(
    public guid = '',
    public id = '',
  ) {}

  /** The displays that can be pushed to, without this client itself. */
  getTargets(callback: Callback<[targets: VideoPushTarget[]]>, servers: readonly Server[]): void {
    administer(callback, (calls) => calls.getTargets(this, callback, servers));
  }

  /**
   * Registers this client as a display, or changes what is registered. An empty name and no capabilities withdraw it.
   *
   * @param applicationType one of `VideoPushApplications`
   * @param outlivesPage sends it to its end also when the page goes
   */
  updateClient(
    callback: Callback<[guid: string]>,
    servers: readonly Server[],
    name: string,
    capabilities: readonly number[],
    maxPanels: number,
    applicationType: number = VideoPushApplications.web,
    outlivesPage = false,
  ): void {
    const display = new VideoPushTarget('', name, servers, capabilities, maxPanels);
    administer(callback, (calls) =>
      calls.updateClient(this, callback, display, applicationType, outlivesPage),
    );
  }

  sendMessage(callback: Callback<[message: VideoPushMessage]>, message: VideoPushMessage): void {
    administer(callback, (calls) => calls.sendMessage(this, callback, message));
  }

  /**
   * The messages that wait for this client. The web service hands out each of them once.
   *
   * @param servers those that are asked
   * @param known those that a message may name
   */
  checkMessages(
    callback: Callback<[messages: VideoPushMessage[]]>,
    servers: readonly Server[],
    known = servers,
  ): void {
    administer(callback, (calls) => calls.checkMessages(this, callback, servers, known));
  }
}
