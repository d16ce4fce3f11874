/*
 * Sets off events of a site by hand. A soft trigger goes through `begin`, which finds the links
 * that wait for it; a link or a rule is named directly and skips that search. All of them end up
 * in `site.occurrences`.
 */
import { EventMonitorLinkSourceTypes } from '../../www/scripts/api-v2/head/eventTypes';
import { triggerState } from '../../www/scripts/api-v2/head/states';
import { stateOf } from '../conditions';
import { findDevice } from '../findDevice';
import type { Site } from '../Site';
import { begin } from './beginnings';
import type { EventSteering } from './EventSteering';
import { findLink } from './findLink';
import { setOffRule } from './sightings';

export const steerEvents = (site: Site): EventSteering => ({
  triggerSwitches: () => site.triggerSwitches,
  setTrigger(recorder, id, isOn) {
    const { id: owner, triggers } = site.findRecorder(recorder);
    const trigger = findDevice(triggers, id);
    // Only going from off to on begins anything, so the state is read before it is overwritten
    // below.
    if (isOn && stateOf(trigger, new Date()) !== triggerState.on) {
      begin(site, { recorder: owner, type: EventMonitorLinkSourceTypes.SoftTrigger, id: trigger.id });
    }
    trigger.switchedOn = undefined;
    trigger.staysOn = isOn;
  },
  triggerLink(id, guid, item, extraId = '') {
    const recorder = site.findRecorder(id);
    // Searched for on all recorders, but noted under the one asked for.
    const found = findLink(site, guid);
    if (!found) throw new Error(`There is no link ${guid}.`);
    site.occurrences.note({
      recorder: recorder.id,
      guid,
      id: `${item ?? found.link.source?.id ?? ''}`,
      extraId,
      time: Date.now(),
    });
  },
  // Without a sighting in the last 12 hours, the rule is still noted, with the current time.
  async triggerRule(id, rule) {
    const recorder = site.findRecorder(id);
    await setOffRule(site, recorder, findDevice(recorder.analyticRules, rule));
  },
  setNaturalEvents: (isOn) => site.naturalEvents.switch(isOn),
});
