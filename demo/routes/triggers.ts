/*
 * Lists the soft triggers that a group may use, with their present state, and switches them. Both
 * methods work on the trigger records of the visitor's recorder, so a switch made by POST shows in
 * the next GET. Switching on also leaves a record at the site and begins an event.
 */
import { EventMonitorLinkSourceTypes } from '../../www/scripts/api-v2/head/eventTypes';
import { triggerState } from '../../www/scripts/api-v2/head/states';
import { stateOf } from '../conditions';
import { begin } from '../events/beginnings';
import { byMethod, type RouteTable, succeed } from '../http';
import { Refusal } from '../Refusal';
import { hasTrigger } from '../rights';
import type { Site } from '../Site';
import { requireKey, visitorOf } from '../visitors';

/** Soft triggers: switches that clients turn on and off. */
export const triggerRoutes = (site: Site): RouteTable => ({
  trigger: byMethod({
    GET: (request) => {
      const { recorder, group } = visitorOf(site, request);
      const now = new Date();
      const triggers = recorder.triggers.filter(({ id }) => hasTrigger(group, id));
      return succeed({
        Triggers: triggers.map((trigger) => ({
          id: `${trigger.id}`,
          name: trigger.name,
          state: stateOf(trigger, now),
        })),
      });
    },
    POST: (request) => {
      const visitor = visitorOf(site, request);
      requireKey(site, request, [visitor]);
      const trigger = visitor.recorder.triggers.find(({ id }) => `${id}` === request.data.get('tid'));
      // A trigger that the group may not use gets the same answer as one that doesn't exist.
      if (!trigger || !hasTrigger(visitor.group, trigger.id)) throw new Refusal('Unknown trigger');
      const now = new Date();
      // Whatever isn't exactly "on" switches off, a missing state included.
      const isOn = request.data.get('state') === 'on';
      // Only the step from off to on counts as a switch and begins an event. The state has to be
      // asked before the trigger is written to below; switching on again merely renews the time.
      if (isOn && stateOf(trigger, now) !== triggerState.on) {
        const [recorder, time] = [visitor.recorder.id, now.getTime()];
        site.triggerSwitches.push({ recorder, trigger: trigger.id, time });
        begin(site, { recorder, type: EventMonitorLinkSourceTypes.SoftTrigger, id: trigger.id, time });
      }
      trigger.switchedOn = isOn ? now : undefined;
      trigger.staysOn = false;
      return succeed();
    },
  }),
});
