/*
 * Lets one client send content to another. A client registers itself as a display, collects what
 * was sent to it by GET with its own argument, and can push to others by POST with that argument.
 * GET without an argument lists the displays that can be reached. The sender can follow a message
 * by its id afterwards.
 */
import { VideoPushStatuses } from '../../www/scripts/api-v2/head/mediaTypes';
import { completeContent } from '../displays/completeContent';
import { byMethod, type RouteTable, succeed } from '../http';
import { notPermitted, Refusal } from '../Refusal';
import { mayLive } from '../rights';
import type { Site } from '../Site';
import { type Visitor, visitorsOf } from '../visitors';

/** What one client has another one show. */
export const videoPushRoutes = (site: Site): RouteTable => ({
  videopush: byMethod({
    GET: (request) => {
      const visitors = visitorsOf(site, request);
      // Collecting one's own messages needs no right to push; only listing targets and sending do.
      if (request.argument) {
        const display = site.displays.find(request.argument);
        if (!display) throw new Refusal('Unknown client');
        return succeed({ events: site.displays.fetch(display) });
      }
      const recorders = visitors.filter(mayPush).map(({ recorder }) => recorder.id);
      const targets = site.displays.present().flatMap(({ id, names, capabilities, maxPanels }) => {
        // A display has a name for each recorder it registered with. It is reached through those
        // that the asker may push at, and its name and capabilities are taken from the first of
        // them.
        const reached = recorders.filter((recorder) => names[recorder]);
        const [first] = reached;
        // A display that shares no such recorder with the asker is left out of the list.
        if (first === undefined) return [];
        const sessionIds = reached.map(String);
        return { id, name: names[first], sessionIds, capabilities: capabilities[first], maxPanels };
      });
      return succeed({ targets });
    },

    POST: (request) => {
      const { argument, data } = request;
      const visitors = visitorsOf(site, request);
      const recorders = visitors.map(({ recorder }) => recorder.id);
      if (!argument) {
        const { guid, id } = site.displays.register(data.get('guid'), recorders, {
          name: data.get('name') ?? '',
          capabilities: data.getAll('capabilities').map(Number),
          maxPanels: Number(data.get('maxPanels')),
        });
        return succeed({ target: { guid, id } });
      }
      // Stricter than the listing, which merely passes over recorders without the right: here a
      // single one refuses the whole request.
      if (!visitors.every(mayPush)) throw notPermitted();
      const sender = site.displays.find(argument);
      if (!sender) throw new Refusal('Unknown client');
      // The target goes by the id that the listing gives out, while the sender is found by the
      // argument of the address.
      const target = site.displays.list().find(({ id }) => id === data.get('targetId'));
      if (!target) throw new Refusal('Unknown display');
      // The first recorder at which the sender has a name that isn't empty decides what the
      // receiver is told.
      const name = recorders.map((recorder) => sender.names[recorder]).find(Boolean) ?? '';
      const type = Number(data.get('type'));
      const content = completeContent(type, data.get('content') ?? '""', visitors);
      return succeed({ messageId: site.displays.send(target, { type, sender: name, content }, recorders) });
    },
  }),

  videopushMessage: ({ argument }) => {
    const message = site.displays.findMessage(argument);
    if (!message) throw new Refusal('Unknown message');
    const { status, recorders } = message;
    // Recorders are named only while the status is sent; in other states the list is empty.
    return succeed({ status, applied: status === VideoPushStatuses.sent ? recorders.map(String) : [] });
  },
});

const mayPush = ({ group }: Visitor) => mayLive(group, 'videoPush');
