import { randomUUID } from 'node:crypto';
import { byMethod, type RouteTable, succeed } from '../http';
import { notPermitted, Refusal } from '../Refusal';
import { mayLive } from '../rights';
import type { Site } from '../Site';
import type { Link, Profile } from '../site/incidents';
import { enter, referenceTo, type Visitor, visitorsOf } from '../visitors';

/** What clients show when something happens. */
export const eventMonitoringRoutes = (site: Site): RouteTable => ({
  eventMonitoring: byMethod({
    GET: (request) => {
      if (request.argument) throw new Refusal('Not found', 404); // the events of one profile
      const visitors = visitorsOf(site, request).filter(mayMonitor);
      return succeed({
        profiles: visitors.flatMap((holder) =>
          holder.recorder.profiles.map((profile) => describeProfile(profile, holder, visitors)),
        ),
      });
    },

    POST: ({ data }) => {
      const name = data.get('name');
      if (!name) throw new Refusal('A profile needs a name');
      // The recorders follow from the link: no session travels by itself.
      const source = enter(site, data.get('eventSourceServer') ?? '');
      const target = enter(site, data.get('eventTargetServer') ?? '');
      if (!mayMonitor(source)) throw notPermitted();
      if (source.recorder.profiles.some((profile) => profile.name === name)) {
        throw new Refusal('There is a profile of this name already');
      }
      const profile: Profile = {
        name,
        description: data.get('description') ?? '',
        type: Number(data.get('type')),
        showEventsList: data.get('showEventsList') === 'true',
        showNewestEvent: data.get('showNewestEvent') === 'true',
        events: [readLink(data, source, target)],
      };
      source.recorder.profiles.push(profile);
      return succeed({ profile: describeProfile(profile, source, [source, target]) });
    },
  }),
});

const mayMonitor = ({ group }: Visitor) => mayLive(group, 'eventMonitor');

/** A side without a type isn't there. */
function readLink(data: URLSearchParams, source: Visitor, target: Visitor): Link {
  const text = (name: string) => data.get(name) ?? '';
  const sourceType = Number(text('eventSourceType'));
  const targetType = Number(text('eventTargetType'));
  return {
    guid: randomUUID(),
    priority: Number(text('eventPriority')),
    confirm: text('eventConfirm') === 'true',
    timeout: Number(text('eventTimeout')),
    message: text('eventMessage'),
    source: sourceType
      ? {
          recorder: source.recorder.id,
          id: text('eventSourceId'),
          type: sourceType,
          extra: text('eventSourceExtra'),
          any: text('eventSourceAny') === 'true',
        }
      : null,
    target: targetType
      ? {
          recorder: target.recorder.id,
          value: text('eventTargetValue'),
          type: targetType,
          extra: text('eventTargetExtra'),
          folders: data.getAll('eventTargetFolders[]'),
        }
      : null,
  };
}

function describeProfile(profile: Profile, holder: Visitor, visitors: readonly Visitor[]) {
  const describeSide = <Side extends { recorder?: number }>(side: Side | null) => {
    if (!side) return null;
    const { recorder = holder.recorder.id, ...rest } = side;
    return { ...rest, server: referenceTo(recorder, visitors) };
  };
  return {
    ...profile,
    events: profile.events.map((link) => ({
      ...link,
      source: describeSide(link.source),
      target: describeSide(link.target),
    })),
  };
}
