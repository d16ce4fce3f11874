/*
 * Drops cached pictures when a service is deleted, gets another address or has its recorders
 * renumbered, and all of them when all data is reset. Listening begins with the construction and
 * lasts until `cleanup`, which leaves the cache as it is.
 */
import ApplicationActions from '../../actions/ApplicationActions';
import ServiceActions from '../../actions/ServiceActions';
import { appFlux } from '../../libs/appFlux';
import { thumbnailCache } from '../../libs/video/thumbnailCache';
import { getServiceKey } from '../../types/StoreUtils';

/** Lets no picture of a camera outlive its key, which may soon stand for another one. */
export class ThumbnailManager {
  readonly #unsubscribes = [
    appFlux.listenTo(ApplicationActions.resetAllData, () => thumbnailCache.forget()),
    appFlux.listenTo(ServiceActions.deleteService, (service) =>
      thumbnailCache.forget(getServiceKey(service)),
    ),
    appFlux.listenTo(ServiceActions.renumberServers, ({ service }) =>
      thumbnailCache.forget(getServiceKey(service)),
    ),
    appFlux.listenTo(ServiceActions.setUserData, ({ service, userData }) => {
      // Other user data, such as a new log-in, leaves the address undefined here, and the pictures
      // stay.
      if (userData.enteredUrl !== undefined) thumbnailCache.forget(getServiceKey(service));
    }),
  ];

  cleanup(): void {
    for (const unsubscribe of this.#unsubscribes) unsubscribe();
  }
}
