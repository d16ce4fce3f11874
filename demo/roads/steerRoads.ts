/*
 * Sets the road to an address, by default the site's first one.
 */
import type { Site } from '../Site';
import type { RoadSteering } from './RoadSteering';

export const steerRoads = (site: Site): RoadSteering => ({
  setRoad: (road, url = site.configuration.ports.address) => site.entrances.setRoad(url, road),
});
