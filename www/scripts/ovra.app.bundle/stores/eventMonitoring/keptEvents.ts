import * as KZWEB2 from '../../../api-v2';
import { toSteadyTime } from '../../libs/steadyTimes';
import type { Occurrence } from '../../types/Occurrence';
import { documentsIn, idIn, numberIn, type StoredDocument, textIn } from '../../types/StoredDocument';
import { indexLinks } from './copiedLinks';
import { isToBeSeen } from './events';
import { getLinkSideSerial } from './linkSides';
import { createOccurrences, getSourceKey, isUnread, toKept } from './occurrences';

/* What the list of events still has after a restart: those that nobody has looked into. */

/** An event as it is written down. It waits until its recorder has listed its link. */
export type KeptEvent = {
  /** The key of the recorder that has told of it. */
  serverKey: string;
  /** The serial number of that. Earlier versions have stored none. */
  serial: string;
  guid: string;
  sourceId: string | number;
  extraId: string | number;
  /** Milliseconds, by the clock of this device. */
  from: number;
  time: number;
  /** Milliseconds by which the clock of its recorder was ahead then, if that was known: it may have been set since. */
  lead?: number;
};

/** The latest ones. They are written after every change, for which a phone stands still. */
export const MAX_KEPT = 200;

export const listKept = (occurrences: readonly Occurrence[]): readonly KeptEvent[] =>
  occurrences
    .filter((each) => each.isListed && isUnread(each) && (each.endsAt === undefined || isToBeSeen(each)))
    .map(({ event, from, time, lead }) => ({
      serverKey: getSourceKey(event) ?? '',
      serial: getLinkSideSerial(event.eventLink?.source),
      guid: event.eventLink?.guid ?? '',
      sourceId: event.sourceId,
      extraId: event.extraId,
      from: from.getTime(),
      time: time.getTime(),
      lead,
    }));

export const readKept = (document: StoredDocument): readonly KeptEvent[] =>
  documentsIn(document, 'unread').map((entry) => ({
    serverKey: textIn(entry, 'serverKey'),
    serial: textIn(entry, 'serial'),
    guid: textIn(entry, 'guid'),
    sourceId: idIn(entry, 'sourceId') ?? '',
    extraId: idIn(entry, 'extraId') ?? '',
    from: numberIn(entry, 'from') ?? 0,
    time: numberIn(entry, 'time') ?? 0,
    lead: numberIn(entry, 'lead'),
  }));

/** Puts those events back into the list whose links are listed by now. */
export function withKept<State extends { occurrences: readonly Occurrence[]; kept: readonly KeptEvent[] }>(
  { occurrences, kept }: State,
  links: readonly KZWEB2.EventMonitorLink[],
): Pick<State, 'occurrences' | 'kept'> {
  const findLink = indexLinks(links);
  const back = kept.flatMap((each) => {
    const link = findLink(each.guid, each.serial);
    return link ? createKept(each, link) : [];
  });
  return {
    occurrences: [...back, ...occurrences].toSorted((one, other) => one.happenedBy - other.happenedBy),
    kept: kept.filter(({ guid, serial }) => !findLink(guid, serial)),
  };
}

function createKept({ sourceId, extraId, from, time, lead }: KeptEvent, link: KZWEB2.EventMonitorLink) {
  const events = [new KZWEB2.EventMonitorLinkEvent(link, sourceId, extraId)];
  const times = { from: new Date(from), time: new Date(time) };
  const created = createOccurrences({ events, ...times }, true, toSteadyTime(times.time));
  return created.map((each): Occurrence => ({ ...toKept(each), lead: lead ?? each.lead }));
}
