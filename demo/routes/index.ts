import { urls } from '../../www/scripts/api-v2/head/urls';
import type { Route, RouteTable } from '../http';
import type { Site } from '../Site';
import { administrationRoutes } from './administration';
import { bookmarkRoutes } from './bookmarks';
import { cameraRoutes } from './cameras';
import { connectedDeviceRoutes } from './connectedDevices';
import { descriptionRoutes } from './description';
import { eventMonitoringRoutes } from './eventMonitoring';
import { exportRoutes } from './exports';
import { healthRoutes } from './health';
import { loginRoutes } from './login';
import { mapRoutes } from './maps';
import { recorderRoutes } from './recorders';
import { requireServiceLogin, serviceLoginRoutes } from './serviceLogin';
import { statusRoutes } from './status';
import { stillPictureRoutes } from './stillPictures';
import { triggerRoutes } from './triggers';
import { viewRoutes } from './views';

const areas = [
  descriptionRoutes,
  healthRoutes,
  serviceLoginRoutes,
  recorderRoutes,
  loginRoutes,
  cameraRoutes,
  stillPictureRoutes,
  viewRoutes,
  mapRoutes,
  bookmarkRoutes,
  eventMonitoringRoutes,
  exportRoutes,
  administrationRoutes,
  statusRoutes,
  triggerRoutes,
  connectedDeviceRoutes,
];

/** Everything that a web service answers, by path. */
export function createRoutes(site: Site): ReadonlyMap<string, Route> {
  const table: RouteTable = Object.assign({}, ...areas.map((area) => area(site)));
  return new Map(
    Object.entries(table).map(([name, route]) => [
      urls[name as keyof typeof urls],
      (request) => {
        requireServiceLogin(site, name, request);
        return route(request);
      },
    ]),
  );
}
