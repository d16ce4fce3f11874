/*
 * Builds the map from path to handler by which the web service answers. Each area makes its own
 * table for the site, keyed by names in `urls`; the tables are merged, and their routes are
 * wrapped in a check of the service login. Pages, the archive, the push network and the
 * administration of the service are entered beside them without this wrapper.
 */
import { urls } from '../../www/scripts/api-v2/head/urls';
import { serviceAdministrationRoutes } from '../administration/routes';
import { archiveRoutes } from '../archive/routes';
import { channelRoutes } from '../channel/routes';
import { isUpgrade, type Route, type RouteTable } from '../http';
import { loginPageRoute } from '../pages/loginPage';
import { pageRoutes, sendFile } from '../pages/routes';
import { pushNetworkRoutes } from '../pushNetwork/routes';
import type { Site } from '../Site';
import { administrationRoutes } from './administration';
import { archiveTargetRoutes } from './archiveTargets';
import { audioRoutes } from './audio';
import { bookmarkRoutes } from './bookmarks';
import { cameraSettingRoutes } from './cameraSettings';
import { cameraRoutes } from './cameras';
import { connectedDeviceRoutes } from './connectedDevices';
import { descriptionRoutes } from './description';
import { eventMonitoringRoutes } from './eventMonitoring';
import { exportRoutes } from './exports';
import { healthRoutes } from './health';
import { ipDeviceRoutes } from './ipDevices';
import { loginRoutes } from './login';
import { mapRoutes } from './maps';
import { metadataRoutes } from './metadata';
import { ptzRoutes } from './ptz';
import { pushNotificationRoutes } from './pushNotifications';
import { recorderRoutes } from './recorders';
import { searchRoutes } from './searches';
import { securityDeviceRoutes } from './securityDevices';
import { serialTextRoutes } from './serialText';
import { requireServiceLogin, serviceLoginRoutes } from './serviceLogin';
import { statusRoutes } from './status';
import { stillPictureRoutes } from './stillPictures';
import { thumbnailRoutes } from './thumbnails';
import { triggerRoutes } from './triggers';
import { userRoutes } from './users';
import { videoPushRoutes } from './videoPush';
import { viewRoutes } from './views';

/**
 * The order counts only if two areas use the same name: the later one then replaces the earlier
 * without a word.
 */
const areas = [
  descriptionRoutes,
  healthRoutes,
  serviceLoginRoutes,
  recorderRoutes,
  loginRoutes,
  cameraRoutes,
  audioRoutes,
  cameraSettingRoutes,
  ptzRoutes,
  thumbnailRoutes,
  stillPictureRoutes,
  searchRoutes,
  metadataRoutes,
  archiveTargetRoutes,
  viewRoutes,
  mapRoutes,
  bookmarkRoutes,
  eventMonitoringRoutes,
  pushNotificationRoutes,
  videoPushRoutes,
  exportRoutes,
  administrationRoutes,
  userRoutes,
  statusRoutes,
  triggerRoutes,
  securityDeviceRoutes,
  connectedDeviceRoutes,
  ipDeviceRoutes,
  channelRoutes,
  serialTextRoutes,
];

/** Everything that a web service answers, by path. */
export function createRoutes(site: Site): ReadonlyMap<string, Route> {
  // Every area is called once here, so whatever it sets up for the site is shared by all requests
  // that its handlers get.
  const table: RouteTable = Object.assign({}, ...areas.map((area) => area(site)));
  const guard =
    (name: string, route: Route): Route =>
    (request) => {
      // The result is not looked at, so the check can hold a request back only by throwing, and it
      // has to do so before it returns. The name is passed along because the route itself does not
      // know it.
      requireServiceLogin(site, name, request);
      return route(request);
    };
  const front = loginPageRoute(site);
  // Kept out of `table`, as everything in there gets the guard.
  const administration = Object.entries(serviceAdministrationRoutes(site));
  // Of two entries with the same path the later one wins. A name in a table needs its entry in
  // `urls`: the casts keep the compiler from noticing a missing one, and the route would then be
  // filed under `undefined`.
  return new Map([
    // Pages that are being worked on are told of changes over a WebSocket, which they open there.
    ['', (request) => (isUpgrade(request) ? sendFile(site.webRoot, request) : front(request))],
    ...pageRoutes(site),
    ...archiveRoutes(site),
    ...pushNetworkRoutes(),
    ...Object.entries(table).map(
      ([name, route]) => [urls[name as keyof typeof urls], guard(name, route)] as const,
    ),
    ...administration.map(([name, route]) => [urls[name as keyof typeof urls], route] as const),
  ]);
}
