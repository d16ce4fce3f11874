/*
 * Lists the places to which a recorder copies its video. The recorder names them in `copiesTo`,
 * and `places` turns each name into a type, an address and the way it can be searched, to which
 * the handler adds how long copies are kept.
 */
import { archiveExpirationType, archiveTargetType } from '../../www/scripts/api-v2/head/archiveTypes';
import { ARCHIVE_ACCOUNT, ARCHIVE_PATH } from '../archive/account';
import { addressOf, type DemoRequest, type RouteTable, succeed } from '../http';
import { noSuchPath } from '../Refusal';
import type { Site } from '../Site';
import { visitorOf } from '../visitors';

/** Where a recorder copies its video to. */
export const archiveTargetRoutes = (site: Site): RouteTable => ({
  archiveTargets: (request) => {
    // Before 9.7 the path doesn't exist, and is refused even before the session is looked at.
    if (site.isBefore('9.7')) throw noSuchPath(request.path);
    const { copiesTo = [], daysRecorded } = visitorOf(site, request).recorder;
    const archiveTargets = copiesTo.map((place, index) => {
      const { type, address, percentToUse, search } = places[place](request);
      // Days become seconds: 30 days make 2,592,000.
      const expiration = {
        expirationType: archiveExpirationType.atMost,
        expirationDuration: daysRecorded * 24 * 3600,
      };
      const upload = { address, hasBookmarks: false, percentToUse, ...expiration };
      // Ids count from 1 and follow the order of `copiesTo`, so they shift when a place is put in
      // front.
      return { id: index + 1, enabled: true, type, upload, search };
    });
    return succeed({ archiveTargets });
  },
});

/**
 * The cloud lodges at the address by which the client came, so its entry can't be made without the
 * request.
 */
const places = {
  cloud: (request: DemoRequest) => {
    const address = `${addressOf(request)}${ARCHIVE_PATH}`;
    const { email: username, password } = ARCHIVE_ACCOUNT;
    const search = { enabled: true, address, username, password };
    return { type: archiveTargetType.cloud_drive_2, address, percentToUse: 100, search };
  },
  share: () => ({
    type: archiveTargetType.smb,
    address: '//10.60.0.20/video',
    percentToUse: 80,
    search: { enabled: false, address: '', username: '', password: '' },
  }),
};
