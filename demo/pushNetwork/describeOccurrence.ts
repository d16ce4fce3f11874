/*
 * Builds the title, message and data of a notification from an occurrence on a site. Links and
 * rules are each described in their own way first, and then the data is shaped for the type of the
 * client. What can't be found on the site leaves an empty text instead of stopping the
 * notification.
 */
import { analyticRuleSourceType, PushNotificationClientType } from '../../www/scripts/api-v2/head/eventTypes';
import { toUtcText } from '../dates';
import { findLink } from '../events/findLink';
import type { LinkOccurrence, Occurrence, RuleOccurrence } from '../events/Occurrences';
import type { Site } from '../Site';

type Description = { title: string; message: string; data: Record<string, unknown> };

/** What a phone is told of something that has happened, as its push network hands it over. */
export function describeOccurrence(site: Site, occurrence: Occurrence, clientType: number) {
  const { title, message, data } =
    occurrence.kind === 'link' ? describeLink(site, occurrence) : describeRule(site, occurrence);
  // APNS keeps numbers and nested objects, one level deeper under `data`. The others get the
  // fields directly, as texts: a source_id of { id: 5 } becomes '{"id":5}'.
  if (clientType === PushNotificationClientType.APNS) return { title, message, additionalData: { data } };
  return { title, message, additionalData: asTexts(data) };
}

/** The other networks carry nothing but texts. */
const asTexts = (data: Description['data']) =>
  Object.fromEntries(
    Object.entries(data).map(([name, value]) => [
      name,
      typeof value === 'object' ? JSON.stringify(value) : `${value}`,
    ]),
  );

function describeLink(site: Site, { guid, id, extraId, time }: LinkOccurrence): Description {
  const found = findLink(site, guid);
  // The data goes out even if the link isn't found, as it comes from the occurrence alone.
  return {
    title: found?.profile.name ?? '',
    message: found?.link.message ?? '',
    data: { guid, source_id: id, extra_source_id: extraId, time: toUtcText(time) },
  };
}

function describeRule(
  site: Site,
  { recorder: id, rule, sourceId, metadata, time }: RuleOccurrence,
): Description {
  const { analyticRules, cameras, audioDevices } = site.findRecorder(id);
  const name = analyticRules.find((known) => known.id === rule)?.name ?? '';
  // The source may be a camera or an audio device, so both lists are searched. If both have the
  // id, the camera decides name and type; without a camera the type is audio.
  const camera = cameras.find((known) => known.id === sourceId);
  const microphone = audioDevices.find((known) => known.id === sourceId);
  return {
    title: name,
    message: (camera ?? microphone)?.name ?? '',
    data: {
      rule_name: name,
      rule_id: rule,
      server_id: `${id}`,
      source_type: camera ? analyticRuleSourceType.camera : analyticRuleSourceType.audio,
      source_id: { id: sourceId },
      metadata,
      event_time: toUtcText(time),
    },
  };
}
