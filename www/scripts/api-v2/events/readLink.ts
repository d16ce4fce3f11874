import { flagOf, listOf, numberOf, type Read, recordOf, textOf } from '../request/reading';
import type { Service } from '../Service';
import { EventMonitorLink, EventMonitorLinkSource, EventMonitorLinkTarget } from './EventMonitorLink';
import type { EventMonitorProfile } from './EventMonitorProfile';

export const linkRecord = recordOf({
  guid: textOf,
  source: recordOf({ server: textOf, id: textOf, type: numberOf, extra: textOf, any: flagOf }),
  target: recordOf({
    server: textOf,
    value: textOf,
    type: numberOf,
    extra: textOf,
    folders: listOf(textOf),
  }),
  priority: numberOf,
  confirm: flagOf,
  timeout: numberOf,
  message: textOf,
});

/** A link as the web service gives it. It always has both sides: a missing one is an empty record of type `None`. */
export const readLink = (
  { guid, source, target, priority, confirm, timeout, message }: Read<typeof linkRecord>,
  service: Service | null,
  profile: EventMonitorProfile,
): EventMonitorLink =>
  new EventMonitorLink(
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
