import type { RouteTable } from '../http';
import type { Site } from '../Site';
import { connectionRoutes } from './connectionRoutes';
import { forAdministrators } from './requireAdministrator';

/** All that only administrators of the web service may do. Their log-in is the only one that it takes. */
export const serviceAdministrationRoutes = (site: Site): RouteTable =>
  forAdministrators(site, { ...connectionRoutes(site) });
