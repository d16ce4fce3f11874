import type { ItemId } from '../ItemId';
import { countOf, nameOf, textsOf } from '../request/damagedReply';
import type { Service } from '../Service';
import { EventMonitorLink, EventMonitorLinkSource, EventMonitorLinkTarget } from './EventMonitorLink';
import type { EventMonitorProfile } from './EventMonitorProfile';

export type LinkReply = {
  guid?: string;
  source?: { server: string; id: ItemId; type: number; extra?: string; any?: boolean } | null;
  target?: { server: string; value: ItemId; type: number; extra?: string; folders?: string[] } | null;
  priority?: number;
  confirm?: boolean;
  timeout?: number;
  message?: string;
};

/** A link as the web service gives it. It always has both sides: a missing one is an empty record of type `None`. */
export function readLink(
  { guid, source, target, priority, confirm, timeout, message }: LinkReply,
  service: Service | null,
  profile: EventMonitorProfile,
): EventMonitorLink {
  return new EventMonitorLink(
    service,
    profile,
    nameOf(guid),
    new EventMonitorLinkSource(
      nameOf(source?.server),
      nameOf(source?.id),
      countOf(source?.type),
      nameOf(source?.extra),
      source?.any === true,
    ),
    new EventMonitorLinkTarget(
      nameOf(target?.server),
      nameOf(target?.value),
      countOf(target?.type),
      nameOf(target?.extra),
      textsOf(target?.folders),
    ),
    countOf(priority, 1),
    confirm === true,
    countOf(timeout),
    nameOf(message),
  );
}
