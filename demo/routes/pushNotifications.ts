/*
 * Registers devices for push messages and keeps what each is to be told of. A POST to
 * pushNotification answers the id that later requests give; the client found by it holds its
 * token, the guids of its event links and its rules. A change of links or rules awaits catchUp,
 * then edits the client's list, then calls follow, in that order.
 */
import { byMethod, type DemoRequest, type Route, type RouteTable, succeed } from '../http';
import { Refusal } from '../Refusal';
import type { Site } from '../Site';
import type { PushClient } from '../steering';
import { enter } from '../visitors';

/** Which devices are notified, and of what. */
export const pushNotificationRoutes = (site: Site): RouteTable => {
  const clientOf = ({ data }: DemoRequest, field = 'id'): PushClient => {
    const client = site.pushClients.find(data.get(field));
    if (!client) throw new Refusal('Unknown client');
    return client;
  };

  const changeLink =
    (isSubscribed: boolean): Route =>
    async (request) => {
      await site.naturalEvents.catchUp(); // nobody is notified of what was before
      const client = clientOf(request);
      const [profile, guid] = ['profile', 'guid'].map((name) => request.data.get(name) ?? '');
      // Profile and guid must belong together in one recorder, though only the guid is kept.
      const isKnown = site.recorders.some(({ profiles }) =>
        profiles.some(({ name, events }) => name === profile && events.some((link) => link.guid === guid)),
      );
      if (!isKnown || !guid) throw new Refusal('Unknown link');
      // Taken out first in both cases: a second POST makes no duplicate, and a DELETE of a link
      // that the client doesn't have still succeeds.
      client.links = client.links.filter((other) => other !== guid);
      if (isSubscribed) client.links.push(guid);
      site.naturalEvents.follow();
      return succeed();
    };

  const changeRule =
    (isSubscribed: boolean): Route =>
    async (request) => {
      await site.naturalEvents.catchUp();
      const client = clientOf(request, 'clientId');
      const { recorder } = enter(site, request.data.get('s') ?? '');
      const id = Number(request.data.get('ruleId'));
      if (!recorder.analyticRules.some((rule) => rule.id === id)) throw new Refusal('Unknown rule');
      // A rule is known by recorder and id together, so rule 4 of another recorder stays when rule
      // 4 of this one goes.
      client.rules = client.rules.filter((rule) => rule.recorder !== recorder.id || rule.id !== id);
      if (isSubscribed) client.rules.push({ recorder: recorder.id, id });
      site.naturalEvents.follow();
      return succeed();
    };

  return {
    pushNotification: byMethod({
      GET: () => succeed({ key: site.resourceKey }),
      POST: ({ data }) => {
        const token = data.get('token');
        if (!token) throw new Refusal('A client needs a token');
        return succeed({ id: site.pushClients.register(Number(data.get('type')), token).id });
      },
      PUT: (request) => {
        const client = clientOf(request);
        // Without a new token the old one stays; the id, links and rules stay either way.
        client.token = request.data.get('newtoken') ?? client.token;
        return succeed({ id: client.id });
      },
      DELETE: (request) => {
        site.pushClients.remove(clientOf(request).id);
        return succeed();
      },
    }),
    eventMonitoringPush: byMethod({ POST: changeLink(true), DELETE: changeLink(false) }),
    analyticRulePush: byMethod({ POST: changeRule(true), DELETE: changeRule(false) }),
  };
};
