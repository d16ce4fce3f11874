/*
 * Keeps event-monitor profiles and their links, and tells which links have been triggered. The
 * request's argument, where there is one, names a profile and turns the request to its links or
 * occurrences; without it the profile itself is meant. Parts of a profile may lie on several
 * recorders under one name, so changes go through profilesOf to reach them all, while listProfiles
 * puts together what one recorder may tell. A link's GUID ties its two sides and its occurrences
 * together and has to outlast changes.
 */
import { randomUUID } from 'node:crypto';
import { uniqBy } from 'es-toolkit';
import { byMethod, type DemoRequest, type RouteTable, succeed, withoutEmpty } from '../http';
import { notPermitted, Refusal } from '../Refusal';
import { mayLive } from '../rights';
import type { Site } from '../Site';
import type { Link, Profile } from '../site/incidents';
import { enter, findVisitor, referenceTo, type Visitor, visitorsOf } from '../visitors';

/** What clients show when something happens. */
export const eventMonitoringRoutes = (site: Site): RouteTable => ({
  eventMonitoring: byMethod({
    GET: async (request) => {
      // A session that has ended isn't told so here: it gets no profiles, and hears of no events.
      const visitors = visitorsOf(site, request, findVisitor).filter(mayMonitor);
      if (!request.argument)
        return succeed(
          withoutEmpty({ profiles: visitors.flatMap((visitor) => listProfiles(site, visitor)) }),
        );
      // Awaited first, so that the occurrences are read after the site has caught up.
      await site.naturalEvents.catchUp();
      return succeed({ triggeredEvents: listTriggered(site, request, visitors) });
    },

    POST: ({ data, argument }) => {
      if (argument) {
        const added = readLink(data, ...sidesOf(site, data));
        // The link joins the first part of the profile that is found, whichever recorder its
        // source is on.
        findProfile(site, argument).events.push(added);
        return succeed({ event: describeLink(added, sidesOf(site, data)) });
      }
      const name = data.get('name');
      if (!name) throw new Refusal('A profile needs a name');
      // The recorders follow from the link: no session travels by itself.
      const source = enter(site, data.get('eventSourceServer') ?? '');
      const target = enter(site, data.get('eventTargetServer') ?? '');
      // Only the source's recorder is asked for the right, since it is the one that stores the
      // profile.
      if (!mayMonitor(source)) throw notPermitted();
      // The name must be new on this recorder alone. Another may have it already, and the two are
      // then parts of one profile.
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

    PUT: (request) => {
      const { data, argument } = request;
      const text = (name: string) => data.get(name) ?? '';
      if (argument) {
        const link = profilesOf(site, argument)
          .flatMap(({ events }) => events)
          .find(({ guid }) => guid === text('guid'));
        if (!link) throw new Refusal('Unknown link');
        // The fields of a changed link have other names than those of a new one.
        for (const [from, to] of [
          ['eventTargetId', 'eventTargetValue'],
          ['priority', 'eventPriority'],
          ['confirm', 'eventConfirm'],
          ['timeout', 'eventTimeout'],
          ['message', 'eventMessage'],
        ] as const) {
          // A link's timeout of 20 is thus copied to eventTimeout, where readLink looks for it. A
          // field left out is set to an empty text, so a missing timeout becomes 0.
          data.set(to, text(from));
        }
        for (const folder of data.getAll('eventTargetFolderName'))
          data.append('eventTargetFolders[]', folder);
        // readLink makes up a new GUID, so the old one is put back last; otherwise occurrences and
        // clients would lose the link. Assigning to the same object changes it where the recorder
        // holds it.
        Object.assign(link, readLink(data, ...sidesOf(site, data)), { guid: link.guid });
        return succeed();
      }
      visitorsOf(site, request); // refuses a session that has ended
      // Called for its refusal: with an unknown name the loop below would find nothing and still
      // report success.
      findProfile(site, text('name'));
      for (const profile of profilesOf(site, text('name'))) {
        Object.assign(profile, {
          description: text('description'),
          type: Number(text('type')),
          showEventsList: text('showEventsList') === 'true',
          showNewestEvent: text('showNewestEvent') === 'true',
        });
      }
      return succeed();
    },

    DELETE: (request) => {
      const { data, argument } = request;
      visitorsOf(site, request); // refuses a session that has ended
      // An argument names the profile that loses a link; without one, the name in the form says
      // which profile goes altogether.
      const name = argument || (data.get('name') ?? '');
      findProfile(site, name);
      if (argument) {
        for (const profile of profilesOf(site, name)) {
          profile.events = profile.events.filter(({ guid }) => guid !== data.get('guid'));
        }
      } else {
        // Goes through the recorders of the whole site, not just the visitors', so that no part of
        // the profile is left behind.
        for (const recorder of site.recorders) {
          recorder.profiles = recorder.profiles.filter((profile) => profile.name !== name);
        }
      }
      return succeed();
    },
  }),
});

/** What has triggered the links of a profile that begin on the recorders which are asked. */
function listTriggered(site: Site, { data, argument }: DemoRequest, visitors: readonly Visitor[]) {
  // Occurrences know only the GUID of their link, so the profile is first turned into a set of
  // those.
  const links = new Set(profilesOf(site, argument).flatMap(({ events }) => events.map(({ guid }) => guid)));
  const asked = new Set(visitors.map(({ recorder }) => recorder.id));
  return site.occurrences
    .since(Number(data.get('duration')))
    .filter(({ guid, recorder }) => links.has(guid) && asked.has(recorder))
    .map(({ guid, id, extraId }) => ({ guid, id, extraId }));
}

/** Several recorders may each hold a part of a profile, under the same name. */
const profilesOf = (site: Site, name: string): Profile[] =>
  site.recorders.flatMap(({ profiles }) => profiles.filter((profile) => profile.name === name));

function findProfile(site: Site, name: string): Profile {
  // The first part in the order of the site's recorders stands for the profile.
  const [profile] = profilesOf(site, name);
  if (!profile) throw new Refusal('Unknown profile');
  return profile;
}

const sidesOf = (site: Site, data: URLSearchParams): [source: Visitor, target: Visitor] => [
  enter(site, data.get('eventSourceServer') ?? ''),
  enter(site, data.get('eventTargetServer') ?? ''),
];

const mayMonitor = ({ group }: Visitor) => mayLive(group, 'eventMonitor');

/** A side without a type isn't there. */
function readLink(data: URLSearchParams, source: Visitor, target: Visitor): Link {
  const text = (name: string) => data.get(name) ?? '';
  // A missing type and a type of "0" both give 0, and so a side that is null.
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

/**
 * What a recorder tells of profiles: the links that begin or end there. Each side is told by its own recorder alone, and
 * clients put the two together by the link's GUID.
 */
function listProfiles(site: Site, visitor: Visitor) {
  const own = visitor.recorder;
  const parts = site.recorders.flatMap((holder) =>
    holder.profiles.flatMap((profile) => {
      // Take a link from recorder 1 to recorder 12. Asked for 1 it keeps only its source, asked
      // for 12 only its target, both under the same GUID. If neither side is on the asked
      // recorder, the link is dropped.
      const events = profile.events.flatMap((link): Link[] => {
        // A side without a recorder belongs to the one that holds the profile. For a side that is
        // null the outcome doesn't matter, as null is passed on either way.
        const isOwn = (side: { recorder?: number } | null) => (side?.recorder ?? holder.id) === own.id;
        const [source, target] = [
          isOwn(link.source) ? link.source : null,
          isOwn(link.target) ? link.target : null,
        ];
        return source || target ? [{ ...link, source, target }] : [];
      });
      // The recorder's own profiles are listed even without links; those held by others only if a
      // link touches this recorder.
      return holder === own || events.length > 0 ? [{ ...profile, events }] : [];
    }),
  );
  // Parts of one name become one profile: description and flags come from the first part, the
  // links from all of them.
  return uniqBy(parts, ({ name }) => name).map((profile) => {
    const events = parts.filter(({ name }) => name === profile.name).flatMap((part) => part.events);
    return describeProfile({ ...profile, events }, visitor, [visitor]);
  });
}

function describeProfile(profile: Profile, holder: Visitor, visitors: readonly Visitor[]) {
  return { ...profile, events: profile.events.map((link) => describeLink(link, visitors, [holder])) };
}

/**
 * Without a third argument the first visitor counts as the holder, whose recorder is used for a
 * side that names none. For a new link that is the source's visitor.
 */
function describeLink(link: Link, visitors: readonly Visitor[], [holder] = visitors) {
  const describeSide = <Side extends { recorder?: number }>(side: Side | null) => {
    if (!side || !holder) return null;
    const { recorder = holder.recorder.id, ...rest } = side;
    return { ...rest, server: referenceTo(recorder, visitors) };
  };
  return { ...link, source: describeSide(link.source), target: describeSide(link.target) };
}
