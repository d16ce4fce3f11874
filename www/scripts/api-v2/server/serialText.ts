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
import { ask, type Callback, call } from '../request/call';
import {
  flagOf,
  idOf,
  listOf,
  needed,
  numberOf,
  type Reader,
  readList,
  recordOf,
  textOf,
  timeOf,
} from '../request/reading';

/** @param stream what the web service calls the reader, so that each line comes once; it gives one where there is none */
export function getSerialData(
  { server, id }: SerialDevice,
  callback: Callback<[lines: readonly string[], stream: ItemId | undefined]>,
  stream: ItemId | undefined,
): void {
  const data = { s: server.sessionId, serial: id, ...(stream !== undefined && { stream }) };
  call(server.service, { path: urls.serialData, data }, callback, (reply) => [
    readList(reply, 'data', textOf),
    idOf(reply.stream),
  ]);
}

const storedRecord = recordOf({ data: textOf, start: timeOf, end: timeOf });

export function getStoredSerialData(
  { server, id }: SerialDevice,
  callback: Callback<[stored: SerialStoredData[], isComplete: boolean]>,
  searchId: string,
): void {
  const request = { path: urls.serialStoredData, data: { s: searchId, serial: id } };
  ask(server.service, request, callback, (reply) => [
    readList(reply, 'stored', storedRecord).map(
      ({ data, start, end }) => new SerialStoredData(data, start, end),
    ),
    flagOf(reply.complete) ?? false,
  ]);
}

/** Asks for one kind of what belongs to a profile. */
function askFor<Details, Part>(
  { server, id }: SerialProfile,
  path: string,
  callback: Callback<[parts: Part[]]>,
  [name, read]: [list: string, read: Reader<Details>],
  create: (details: Details) => Part,
): void {
  const request = { path, data: { s: server.sessionId, profile: id } };
  ask(server.service, request, callback, (reply): [Part[]] => [readList(reply, name, read).map(create)]);
}

const keywordRecord = recordOf({ id: needed(idOf), match: textOf, enabled: flagOf });

export const getSerialKeywords = (
  profile: SerialProfile,
  callback: Callback<[keywords: SerialProfileKeyword[]]>,
): void =>
  askFor(
    profile,
    urls.serialProfileKeywords,
    callback,
    ['keywords', keywordRecord],
    ({ id, match, enabled }) => new SerialProfileKeyword(profile, id, match, enabled),
  );

const maskRecord = recordOf({ match: needed(textOf), live: flagOf, search: flagOf });

export const getSerialLineMasks = (
  profile: SerialProfile,
  callback: Callback<[masks: SerialProfileLineMask[]]>,
): void =>
  askFor(
    profile,
    urls.serialProfileLineMasks,
    callback,
    ['masks', maskRecord],
    ({ match, live, search }) => new SerialProfileLineMask(profile, match, live, search),
  );

const replacementRecord = recordOf({ match: needed(textOf), replace: textOf, live: flagOf, search: flagOf });

export const getSerialReplacements = (
  profile: SerialProfile,
  callback: Callback<[replacements: SerialProfileReplacement[]]>,
): void =>
  askFor(
    profile,
    urls.serialProfileReplacements,
    callback,
    ['replacements', replacementRecord],
    ({ match, replace, live, search }) => new SerialProfileReplacement(profile, match, replace, live, search),
  );

const ruleRecord = recordOf({
  id: needed(idOf),
  name: textOf,
  patterns: listOf(
    recordOf({ id: needed(idOf), fieldPosition: numberOf, field: textOf, op: numberOf, value: textOf }),
  ),
});

export const getSerialRules = (
  profile: SerialProfile,
  callback: Callback<[rules: SerialProfileRule[]]>,
): void =>
  askFor(
    profile,
    urls.serialProfileRules,
    callback,
    ['rules', ruleRecord],
    ({ id, name = '', patterns }) =>
      new SerialProfileRule(
        profile,
        id,
        name,
        patterns?.map(
          ({ id, fieldPosition, field, op, value }) =>
            new SerialProfileRulePattern(id, fieldPosition, field, op, value),
        ),
      ),
  );
