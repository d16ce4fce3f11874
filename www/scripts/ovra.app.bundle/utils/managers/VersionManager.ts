import { noop } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import { unlessOutdated } from '../../actions/outdatedCalls';
import ServiceActions from '../../actions/ServiceActions';
import { readServiceVersion, type VersionAnswer } from '../../libs/connection/readServiceVersion';
import { followStores } from '../../libs/followStores';
import { OemContent } from '../../libs/OemContent';
import { getConnectedServices } from '../../stores/aggregators/Service';
import { stateContainer } from '../../stores/container';
import { fetchUpdateVersion, getUpdateVersion } from '../../stores/container/service';
import ServiceStore from '../../stores/ServiceStore';
import type { ServiceUpdate } from '../../stores/service/ServiceDetails';

/** Milliseconds before a web service is asked for its update page: its start goes first. */
const VERSION_REQUEST_DELAY = 3000;
/** Milliseconds after a failure before the latest version is asked for again. */
const RETRY_DELAY = 60_000;
/** Milliseconds after which a web service that has stayed connected is asked once more which version it could update to. */
const RENEWAL_INTERVAL = 24 * 3_600_000;

/** Finds out what the user must know to have a web service updated. */
export class VersionManager {
  readonly #pendingServiceDotWebRequests = new Map<KZWEB2.Service, number>();
  /** When the latest version may be asked for, by `performance.now`; never while a request is under way. */
  #nextVersionRequest = 0;
  readonly #stopListening = followStores(() => {
    if (getServicesWithout('version').length > 0) void this.#fetchLatestVersion();
    for (const service of getServicesWithout('canDirectRequest')) this.#scheduleDirectRequest(service);
  });
  readonly #renewal = window.setInterval(renewVersions, RENEWAL_INTERVAL);

  cleanup(): void {
    this.#stopListening();
    clearInterval(this.#renewal);
    for (const timer of this.#pendingServiceDotWebRequests.values()) clearTimeout(timer);
  }

  async #fetchLatestVersion(): Promise<void> {
    if (isVersionKnown() || !OemContent.url.update || performance.now() < this.#nextVersionRequest) return;
    this.#nextVersionRequest = Number.POSITIVE_INFINITY;
    await stateContainer.dispatch(fetchUpdateVersion);
    this.#nextVersionRequest = isVersionKnown() ? 0 : performance.now() + RETRY_DELAY;
  }

  #scheduleDirectRequest(service: KZWEB2.Service): void {
    if (this.#pendingServiceDotWebRequests.has(service)) return;
    const timer = window.setTimeout(() => {
      // Meanwhile it may have been switched off or deleted, or have answered an earlier request.
      const isStillMissing = getServicesWithout('canDirectRequest').includes(service);
      if (isStillMissing) ServiceActions.determineCanUpdateDirectRequest(service);
      this.#pendingServiceDotWebRequests.delete(service);
    }, VERSION_REQUEST_DELAY);
    this.#pendingServiceDotWebRequests.set(service, timer);
  }
}

function renewVersions(): void {
  for (const service of getConnectedServices()) {
    const report = unlessOutdated(service, (answer: VersionAnswer) =>
      ServiceActions.setVersion(service, answer.currentVersion, answer.latestVersion),
    );
    void readServiceVersion(service.url()).then(report, noop);
  }
}

const isVersionKnown = (): boolean => getUpdateVersion(stateContainer.getState()) !== undefined;

/** A web service that has no update record yet has not come far enough to be asked. */
const getServicesWithout = (member: keyof ServiceUpdate): KZWEB2.Service[] =>
  ServiceStore.getEnabledServices().filter((service) => {
    const update = ServiceStore.getUpdateInfo(service);
    return update && update[member] === undefined;
  });
