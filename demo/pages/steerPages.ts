/*
 * Gives whoever holds the result two ways to change a site's web root and page defaults.
 */
import type { Site } from '../Site';
import type { PageSteering } from './PageSteering';
import { WebRoot } from './WebRoot';

/**
 * The defaults arrive as an object and are kept as a list of name and value pairs.
 */
export const steerPages = (site: Site): PageSteering => ({
  setWebRoot(place) {
    site.webRoot = new WebRoot(place);
  },
  setPageDefaults(defaults) {
    site.pageDefaults = Object.entries(defaults);
  },
});
