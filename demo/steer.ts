import { steerService } from './administration/steerService';
import { steerChannel } from './channel/steerChannel';
import { steerDisplays } from './displays/steerDisplays';
import { steerEvents } from './events/steerEvents';
import { steerPages } from './pages/steerPages';
import { steerNotifications } from './pushNetwork/steerNotifications';
import type { RequestLog } from './RequestLog';
import { steerRoads } from './roads/steerRoads';
import type { Site } from './Site';
import type { SteeredPaths } from './SteeredPaths';
import { steerSecurityDevices } from './securityDevices/steerSecurityDevices';
import { steerCameras } from './site/steerCameras';
import { steerListings } from './site/steerListings';
import { steerRecorders } from './site/steerRecorders';
import { steerRecordings } from './site/steerRecordings';
import { steerSound } from './sound/steerSound';
import type { Steering } from './steering';
import { steerRequests } from './steerRequests';
import { steerSessions } from './steerSessions';
import { steerStreams } from './streams/steerStreams';

/** All that tests and demonstrations can do with a web service. */
export const steer = (site: Site, paths: SteeredPaths, log: RequestLog): Steering => ({
  ...steerRequests(paths, log),
  ...steerService(site),
  ...steerRoads(site),
  ...steerSessions(site),
  ...steerRecorders(site),
  ...steerListings(site),
  ...steerCameras(site),
  ...steerRecordings(site),
  ...steerStreams(site),
  ...steerSound(site),
  ...steerSecurityDevices(site),
  ...steerEvents(site),
  ...steerNotifications(site),
  ...steerDisplays(site),
  ...steerChannel(site),
  ...steerPages(site),
});
