import type { ItemId } from '../../../api-v2/ItemId';
import type { AnalyticRuleEvent } from '../../actions/AnalyticActions';
import type { PushedNotification } from '../../host/phoneShell';
import { IetfToDate } from '../../libs/GeneralUtils';
import {
  documentIn,
  flagIn,
  idIn,
  isStoredDocument,
  type StoredDocument,
  textIn,
} from '../../types/StoredDocument';

type Message = {
  title: string;
  text: string;
  /** When it came, if that was while the user was looking at the application. Otherwise they have tapped it. */
  arrivedAt: Date | undefined;
  /** When it happened, of which it tells. */
  time: Date;
};

/** That an event-monitoring link was triggered, and by which item. */
export type LinkNotification = Message & {
  kind: 'link';
  guid: string;
  sourceId: ItemId;
  extraId: ItemId;
  /** The serial number of the recorder that has raised it, where several have the link and the event has told which. */
  recorder?: string;
};

/** That an analytic rule has seen something. */
export type RuleNotification = Message & {
  kind: 'rule';
  name: string;
  ruleId: number;
  /** The recorder's own id, which several web services may have. */
  serverId: string;
} & Pick<AnalyticRuleEvent, 'metadata' | 'sourceType' | 'sourceId'>;

export type Notification = LinkNotification | RuleNotification;

/** Characters, and more than anybody reads or looks up. */
const MAX_TEXT = 500;
/** Characters of an outline, with many more points than any has. */
const MAX_OUTLINE = 100_000;
const MAX_METADATA = 100;
/** Milliseconds by which a recorder's clock may well be ahead of this one. */
const MAX_AHEAD = 24 * 3_600_000;

export const cutText = (text: string): string => text.slice(0, MAX_TEXT);

/** Reads what anybody may have sent. Gives nothing where it tells of nothing that can be opened. */
export function readNotification(notification: PushedNotification): Notification | undefined {
  if (!isStoredDocument(notification)) return undefined; // phones hand over what has come, be it nothing
  const additional = documentIn(notification, 'additionalData');
  const data = isStoredDocument(additional.data) ? additional.data : additional;
  const message = {
    title: cutText(textIn(notification, 'title')),
    text: cutText(textIn(notification, 'message')),
    arrivedAt: flagIn(additional, 'foreground') ? new Date() : undefined,
  };

  const guid = readId(data, 'guid');
  if (guid) {
    return {
      ...message,
      kind: 'link',
      guid: `${guid}`,
      sourceId: readId(data, 'source_id'),
      extraId: readId(data, 'extra_source_id'),
      time: readTime(data, 'time'),
    };
  }

  const name = cutText(textIn(data, 'rule_name'));
  const ruleId = readInteger(data, 'rule_id');
  if (!name || ruleId === undefined) return undefined;
  const source = parseIfText(data.source_id);
  return {
    ...message,
    kind: 'rule',
    name,
    ruleId,
    serverId: cutText(textIn(data, 'server_id')),
    sourceType: readInteger(data, 'source_type') ?? 0,
    sourceId: isStoredDocument(source) ? readId(source, 'id') || undefined : undefined,
    metadata: readMetadata(parseIfText(data.metadata)),
    time: readTime(data, 'event_time'),
  };
}

/** The empty text where there is none. */
function readId(data: StoredDocument, name: string): ItemId {
  const id = idIn(data, name) ?? '';
  return typeof id === 'string' ? cutText(id) : id;
}

function readInteger(data: StoredDocument, name: string): number | undefined {
  const number = Number.parseInt(`${readId(data, name)}`, 10);
  return Number.isNaN(number) ? undefined : number;
}

/** Some push networks carry nothing but texts. */
function parseIfText(value: unknown): unknown {
  if (typeof value !== 'string') return value;
  try {
    return JSON.parse(value);
  } catch {
    return undefined; // as if it had not come along
  }
}

function readMetadata(entries: unknown): AnalyticRuleEvent['metadata'] {
  if (!Array.isArray(entries)) return [];
  const read: { key: string; value: string | number }[] = [];
  for (const entry of entries) {
    if (read.length === MAX_METADATA) break;
    if (!isStoredDocument(entry)) continue;
    const { key, value } = entry;
    if (typeof key !== 'string' || (typeof value !== 'string' && typeof value !== 'number')) continue;
    const isOutline = key === 'BoundingBox';
    if (isOutline && `${value}`.length > MAX_OUTLINE) continue; // half of one would be a wrong one
    const isWhole = isOutline || typeof value === 'number';
    read.push({ key: cutText(key), value: isWhole ? value : cutText(value) });
  }
  return read;
}

/** What can't be read has happened now, and so has what lies far ahead. */
function readTime(data: StoredDocument, name: string): Date {
  const text = cutText(textIn(data, name));
  const time = IetfToDate(text) ?? new Date(text);
  return time.getTime() < Date.now() + MAX_AHEAD ? time : new Date();
}
