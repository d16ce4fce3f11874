import type { RouteTable } from '../http';
import type { Site } from '../Site';
import { certificateRoutes } from './certificateRoutes';
import { connectionRoutes } from './connectionRoutes';
import { diagnosisRoutes } from './diagnosisRoutes';
import { forAdministrators } from './requireAdministrator';
import { settingRoutes } from './settingRoutes';

/** All that only administrators of the web service may do. Their log-in is the only one that it takes. */
export const serviceAdministrationRoutes = (site: Site): RouteTable =>
  forAdministrators(site, {
    ...connectionRoutes(site),
    ...diagnosisRoutes(site),
    ...settingRoutes(site),
    ...certificateRoutes(site),
  });
