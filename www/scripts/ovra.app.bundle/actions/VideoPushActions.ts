import type * as KZWEB2 from '../../api-v2';
import { isOverdue } from '../../api-v2/request/answers';
import { appFlux } from '../libs/appFlux';
import { runLater } from '../libs/flux/runLater';
import type { StoredDocument } from '../types/StoredDocument';
import { type VideoPushMessageStatus, VideoPushMessageStatuses } from '../types/VideoPushMessageStatuses';
import { whenRegistered } from './displayRegistrations';
import { unlessOutdated } from './outdatedCalls';

/** What is to be shown elsewhere. */
export type TargetContent = {
  /** The only web service whose displays can show it. */
  service: KZWEB2.Service;
  content: KZWEB2.View | KZWEB2.Tour;
  /** Whether something had to be left out that only other displays could show. */
  isPartial?: boolean;
  /** Whether something had to be left out that the user may not send. */
  isForbidden?: boolean;
};

/** Recorders of one web service that are connected. */
export type AskedDisplays = { service: KZWEB2.Service; servers: readonly KZWEB2.Server[] };
export type ListedDisplays = { service: KZWEB2.Service; targets: readonly KZWEB2.VideoPushTarget[] };

export type MessageProgress = {
  message: KZWEB2.VideoPushMessage;
  status: VideoPushMessageStatus;
  /** How often the web service was asked for it. */
  pollCount?: number;
};

/** The web services that have yet to list their displays. */
const asked = new WeakSet<KZWEB2.Service>();

/** What can happen to this device as a display, and to what it sends to others. */
class VideoPushActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  /** Sets the name under which others list this device. */
  setName(name: string) {
    return name;
  }

  setGuid(guid: string) {
    return guid;
  }

  /** Lets others send to this device, or no longer. */
  setReceivingEnabled(isEnabled: boolean) {
    return isEnabled;
  }

  /** Chooses what is to be sent, until the way back leads to the page that sends it no longer. */
  setTargetContent(content: TargetContent) {
    return content;
  }

  selectTarget(target: KZWEB2.VideoPushTarget) {
    return target;
  }

  unselectTarget(target: KZWEB2.VideoPushTarget) {
    return target;
  }

  unselectAllTargets() {
    return {};
  }

  /**
   * Asks a web service for its displays, one request at a time. It has to know this device by then: it would list it
   * among them, and could take nothing from it.
   */
  retrieveTargets({ service, servers }: AskedDisplays) {
    if (asked.has(service)) return undefined;
    asked.add(service);
    const report = unlessOutdated(
      service,
      ({ success }: KZWEB2.ResponseStatus, targets?: KZWEB2.VideoPushTarget[]) => {
        if (success && targets) VideoPushActions.setTargets({ service, targets });
        else VideoPushActions.refuseTargets(service);
      },
    );
    const take = (...answer: Parameters<typeof report>) => {
      asked.delete(service);
      runLater(() => report(...answer));
    };
    whenRegistered(service, () => service.videoPush.getTargets(take, servers));
    return { service, servers };
  }

  setTargets(listed: ListedDisplays) {
    return listed;
  }

  /** Tells that a web service hasn't listed its displays. */
  refuseTargets(service: KZWEB2.Service) {
    return service;
  }

  /** Sends a message as soon as this device is known to the web service. Without an answer in time, nobody knows what has come of it. */
  sendMessage(message: KZWEB2.VideoPushMessage) {
    const { transmitting, failed, unknown } = VideoPushMessageStatuses;
    const service = message.target?.servers[0]?.service;
    const report = (status: VideoPushMessageStatus) =>
      runLater(() => VideoPushActions.setMessageStatus({ message, status }));
    const take = (outcome: KZWEB2.ResponseStatus) => {
      if (outcome.success) report(transmitting);
      else report(isOverdue(outcome) ? unknown : failed);
    };
    if (service) whenRegistered(service, () => service.videoPush.sendMessage(take, message));
    else report(failed);
    return message;
  }

  /** Notes a message that can't be sent, so that the user sees that it has failed. */
  refuseMessage(message: KZWEB2.VideoPushMessage) {
    return message;
  }

  setMessageStatus(progress: MessageProgress) {
    return progress;
  }

  clearMessages() {
    return {};
  }
}

const VideoPushActions = appFlux.createActions(VideoPushActionSet, 'VideoPushActions');
export default VideoPushActions;
