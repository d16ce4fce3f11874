import { ARCHIVE_ACCOUNT, ARCHIVE_PATH } from '../archive/account';
import { originOf, type RouteTable, succeed } from '../http';
import { noSuchPath } from '../Refusal';
import type { Site } from '../Site';
import { visitorOf } from '../visitors';

/** The web service's numbers for a cloud drive of the newer kind, and for keeping video up to an age. */
const CLOUD_DRIVE = 6;
const AT_MOST = 2;

/** Where a recorder copies its video to: the cloud archive, if it has a camera of which that keeps a copy. */
export const archiveTargetRoutes = (site: Site): RouteTable => ({
  archiveTargets: (request) => {
    if (site.isBefore('9.7')) throw noSuchPath(request.path);
    const { cameras, daysRecorded } = visitorOf(site, request).recorder;
    const address = `${originOf(request)}/${ARCHIVE_PATH}`;
    const cloud = {
      id: 1,
      enabled: true,
      type: CLOUD_DRIVE,
      upload: {
        address,
        hasBookmarks: false,
        percentToUse: 100,
        expirationType: AT_MOST,
        expirationDuration: daysRecorded * 24 * 3600,
      },
      search: { enabled: true, address, username: ARCHIVE_ACCOUNT.email, password: ARCHIVE_ACCOUNT.password },
    };
    return succeed({ archiveTargets: cameras.some(({ clip }) => clip) ? [cloud] : [] });
  },
});
