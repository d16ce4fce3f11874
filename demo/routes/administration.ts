/*
 * Answers what administrators ask of a recorder: who is logged in, which plugins it has, and how
 * the system is set up. The handlers find the recorder through `visitorOf`, from the session of
 * the request. Reading needs no further right here; changing the system does.
 */
import { toUtcText } from '../dates';
import { byMethod, type RouteTable, succeed } from '../http';
import { notPermitted, Refusal } from '../Refusal';
import { mayChangeSystem } from '../rights';
import type { Site } from '../Site';
import { asStored, change } from '../storing';
import { visitorOf } from '../visitors';

/** What those see who look after a recorder. */
export const administrationRoutes = (site: Site): RouteTable => ({
  serverUsers: (request) => {
    const { recorder } = visitorOf(site, request);
    // `streams` adds up two counts for the same session: 2 from `site.streams` and 1 from
    // `site.broker` show as 3.
    return succeed({
      users: site.sessions.on(recorder).map(({ id, username, group, address }) => ({
        username,
        level: group.role,
        address,
        streams: site.streams.countOf(id) + site.broker.countVideo(id),
        audit: false,
        instanceName: '',
      })),
    });
  },

  serverPlugins: (request) => succeed({ plugins: visitorOf(site, request).recorder.system.plugins }),

  systemInfo: byMethod({
    GET: (request) => {
      const { name, system } = asStored(visitorOf(site, request).recorder);
      return succeed({
        systemName: name,
        utf8Enabled: system.isUtf8,
        serialNumber: system.serial,
        modelNumber: system.model,
        motherboard: system.motherboard,
        bios: system.bios,
        processor: system.processor,
        totalMemory: system.totalMemory,
        os: system.os,
        runningSince: toUtcText(system.runningSince),
      });
    },
    POST: (request) => {
      const { recorder, group } = visitorOf(site, request);
      // The right is checked before any input is read, so whoever lacks it learns nothing about
      // the name they sent.
      if (!mayChangeSystem(group)) throw notPermitted();
      const name = request.data.get('systemName');
      // An empty name is refused, while a missing one is null and leaves the old name as it is.
      if (name === '') throw new Refusal('A system needs a name.');
      change(recorder, () => {
        recorder.name = name ?? recorder.name;
        // UTF-8 can be switched on here but not off: once it is true, `false` or a missing value
        // changes nothing.
        recorder.system.isUtf8 ||= request.data.get('utf8Enabled') === 'true';
      });
      return succeed();
    },
  }),
});
