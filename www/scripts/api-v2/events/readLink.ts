import type { ItemId } from '../ItemId';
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
    guid,
    new EventMonitorLinkSource(source?.server, source?.id, source?.type, source?.extra, source?.any),
    new EventMonitorLinkTarget(target?.server, target?.value, target?.type, target?.extra, target?.folders),
    priority,
    confirm,
    timeout,
    message,
  );
}
