import type { SerialDevice, SerialProfile } from '../events';
import {
  SerialProfileKeyword,
  SerialProfileLineMask,
  SerialProfileReplacement,
  SerialProfileRule,
  SerialProfileRulePattern,
  SerialStoredData,
} from '../events/serialRecords';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { type Callback, call, listOf } from '../request/call';
import { IETF2Date } from '../util/dates';

type DataReply = { stream?: ItemId; data?: string[] };

/** @param stream what the web service calls the reader, so that each line comes once; it gives one where there is none */
export function getSerialData(
  { server, id }: SerialDevice,
  callback: Callback<[lines: readonly string[], stream: ItemId | undefined]>,
  stream: ItemId | undefined,
): void {
  const data = { s: server.sessionId, serial: id, ...(stream !== undefined && { stream }) };
  call(server.service, { path: urls.serialData, data }, callback, (reply: DataReply) => [
    listOf(reply.data),
    reply.stream,
  ]);
}

type StoredReply = { stored?: { data?: string; start?: string; end?: string }[]; complete?: boolean };

export function getStoredSerialData(
  { server, id }: SerialDevice,
  callback: Callback<[stored: SerialStoredData[], isComplete: boolean]>,
  searchId: string,
): void {
  const request = { path: urls.serialStoredData, data: { s: searchId, serial: id } };
  call(server.service, request, callback, ({ stored, complete }: StoredReply) => [
    listOf(stored).map(
      ({ data, start, end }) => new SerialStoredData(data, IETF2Date(start), IETF2Date(end)),
    ),
    complete === true,
  ]);
}

/** Asks for one kind of what belongs to a profile. */
function askFor<Reply extends object, Part>(
  { server, id }: SerialProfile,
  path: string,
  callback: Callback<[parts: Part[]]>,
  read: (reply: Reply) => Part[],
): void {
  const request = { path, data: { s: server.sessionId, profile: id } };
  call(server.service, request, callback, (reply: Reply): [Part[]] => [read(reply)]);
}

type KeywordReply = { id: ItemId; match?: string; enabled?: boolean };

export const getSerialKeywords = (
  profile: SerialProfile,
  callback: Callback<[keywords: SerialProfileKeyword[]]>,
): void =>
  askFor(profile, urls.serialProfileKeywords, callback, ({ keywords }: { keywords?: KeywordReply[] }) =>
    listOf(keywords).map(({ id, match, enabled }) => new SerialProfileKeyword(profile, id, match, enabled)),
  );

type MaskReply = { match?: string; live?: boolean; search?: boolean };

export const getSerialLineMasks = (
  profile: SerialProfile,
  callback: Callback<[masks: SerialProfileLineMask[]]>,
): void =>
  askFor(profile, urls.serialProfileLineMasks, callback, ({ masks }: { masks?: MaskReply[] }) =>
    listOf(masks).map(({ match, live, search }) => new SerialProfileLineMask(profile, match, live, search)),
  );

type ReplacementReply = MaskReply & { replace?: string };

export const getSerialReplacements = (
  profile: SerialProfile,
  callback: Callback<[replacements: SerialProfileReplacement[]]>,
): void =>
  askFor(
    profile,
    urls.serialProfileReplacements,
    callback,
    ({ replacements }: { replacements?: ReplacementReply[] }) =>
      listOf(replacements).map(
        ({ match, replace, live, search }) =>
          new SerialProfileReplacement(profile, match, replace, live, search),
      ),
  );

type RuleReply = {
  id: ItemId;
  name: string;
  patterns?: { id: ItemId; fieldPosition?: number; field?: string; op?: number; value?: string }[];
};

export const getSerialRules = (
  profile: SerialProfile,
  callback: Callback<[rules: SerialProfileRule[]]>,
): void =>
  askFor(profile, urls.serialProfileRules, callback, ({ rules }: { rules?: RuleReply[] }) =>
    listOf(rules).map(
      ({ id, name, patterns }) =>
        new SerialProfileRule(
          profile,
          id,
          name,
          listOf(patterns).map(
            (pattern) =>
              new SerialProfileRulePattern(
                pattern.id,
                pattern.fieldPosition,
                pattern.field,
                pattern.op,
                pattern.value,
              ),
          ),
        ),
    ),
  );
