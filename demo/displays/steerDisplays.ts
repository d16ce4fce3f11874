/*
 * Passes steering calls on to the display registry of a site, which holds the state.
 */
import { VideoPushCapabilities } from '../../www/scripts/api-v2/head/mediaTypes';
import type { Site } from '../Site';
import type { DisplaySteering } from './DisplaySteering';

const { liveVideo, liveTours, liveFullScreen } = VideoPushCapabilities;

export const steerDisplays = (site: Site): DisplaySteering => ({
  displays: () => site.displays.list(),
  addDisplay(name, fetchesAfter) {
    const display = { name, capabilities: [liveVideo, liveTours, liveFullScreen], maxPanels: 16 };
    const recorders = site.recorders.map(({ id }) => id);
    // Left undefined, the delay becomes the registry's default, which is infinite, so the display
    // never fetches by itself.
    site.displays.addStandIn(display, recorders, fetchesAfter);
  },
  pushTo(guid, event) {
    const display = site.displays.find(guid);
    if (!display) throw new Error(`There is no display ${guid}.`);
    site.displays.send(display, event, []);
  },
  forgetClients() {
    site.pushClients.forgetAll();
    // Displays added by `addDisplay` go too, and have to be added again.
    site.displays.forgetAll();
  },
});
