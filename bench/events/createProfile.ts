import type { DemoService } from '../../demo/DemoService';
import {
  EventMonitorLinkSourceTypes,
  EventMonitorLinkTargetTypes,
  EventMonitorProfileTypes,
} from '../../www/scripts/api-v2/head/eventTypes';
import { urls } from '../../www/scripts/api-v2/head/urls';

export type NewLink = {
  /** One of `EventMonitorLinkTargetTypes`; a camera unless told otherwise. */
  target?: number;
  /** What the target names. */
  value?: number | string;
  /** 1 to 10. */
  priority?: number;
  /** Seconds; 0 for no end. */
  timeout?: number;
  message?: string;
};

/** The profile that most measurements run. */
export const PROFILE = 'Bench';

/**
 * Adds a profile to a recorder that is open to all. From then on nothing happens there by itself.
 * @returns the GUIDs of the links
 */
export async function createProfile(
  demo: DemoService,
  recorder: number,
  links: readonly NewLink[],
  name = PROFILE,
): Promise<string[]> {
  demo.setNaturalEvents(false);
  const [first = {}, ...others] = links;
  type Created = { profile: { events: { guid: string }[] } };
  const { profile } = await post<Created>(demo.url + urls.eventMonitoring, {
    name,
    type: `${EventMonitorProfileTypes.Video}`,
    showEventsList: 'true',
    showNewestEvent: 'true',
    ...fieldsOf(recorder, first),
  });
  const guids = profile.events.map(({ guid }) => guid);
  for (const link of others) {
    const address = `${demo.url}${urls.eventMonitoring}/${name}`;
    const { event } = await post<{ event: { guid: string } }>(address, fieldsOf(recorder, link));
    guids.push(event.guid);
  }
  return guids;
}

const fieldsOf = (
  recorder: number,
  {
    target = EventMonitorLinkTargetTypes.Video,
    value = '',
    priority = 5,
    timeout = 0,
    message = '',
  }: NewLink,
) => ({
  eventPriority: `${priority}`,
  eventTimeout: `${timeout}`,
  eventMessage: message,
  eventSourceServer: `${recorder}`,
  eventSourceType: `${EventMonitorLinkSourceTypes.VideoMotion}`,
  eventSourceId: '1',
  eventSourceAny: 'true',
  eventTargetServer: `${recorder}`,
  eventTargetType: `${target}`,
  eventTargetValue: `${value}`,
});

async function post<Reply extends object>(address: string, fields: Record<string, string>): Promise<Reply> {
  const response = await fetch(address, { method: 'POST', body: new URLSearchParams(fields) });
  const reply = (await response.json()) as Reply & { success: boolean; errorText?: string };
  if (!reply.success) throw new Error(reply.errorText);
  return reply;
}
