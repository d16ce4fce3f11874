/*
 * Connects the occurrences of a site with the push network, in both directions. An occurrence goes
 * to the clients that subscribed to it, and a wish from a phone sets off what its clients
 * subscribed to.
 */
import { findLink } from '../events/findLink';
import type { Occurrence } from '../events/Occurrences';
import { steerEvents } from '../events/steerEvents';
import type { Site } from '../Site';
import type { PushClient } from '../steering';
import { describeOccurrence } from './describeOccurrence';
import { pushNetwork } from './PushNetwork';

/** Tells the clients of a web service what they have subscribed to, until the returned function is called. */
export function notifyClients(site: Site): () => void {
  const stops = [
    site.occurrences.listen((occurrence) => {
      // The list is fetched anew for each occurrence, so it isn't fixed when listening starts.
      for (const client of site.pushClients.list()) {
        if (!isSubscribed(client, occurrence)) continue;
        pushNetwork.send(client.token, describeOccurrence(site, occurrence, client.type));
      }
    }),
    pushNetwork.onWish((token) => {
      for (const client of site.pushClients.list()) if (client.token === token) setOff(site, client);
    }),
  ];
  return () => stops.forEach((stop) => void stop());
}

/**
 * A rule has to match in both recorder and id; the id alone isn't enough.
 */
const isSubscribed = ({ links, rules }: PushClient, occurrence: Occurrence): boolean =>
  occurrence.kind === 'link'
    ? links.includes(occurrence.guid)
    : rules.some(({ recorder, id }) => recorder === occurrence.recorder && id === occurrence.rule);

function setOff(site: Site, { links, rules }: PushClient): void {
  const { triggerLink, triggerRule } = steerEvents(site);
  for (const guid of links) {
    const found = findLink(site, guid);
    // A link is triggered on its recorder, which the GUID alone doesn't tell, so unknown links are
    // skipped.
    if (found) triggerLink(found.recorder, guid);
  }
  for (const { recorder, id } of rules) void triggerRule(recorder, id);
}
