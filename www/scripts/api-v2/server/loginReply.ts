import { accessLevelType } from '../head/permissionTables';
import { readPermissions } from '../permissions/readPermissions';
import { UserPermissions } from '../permissions/UserPermissions';
import type { FailedRequest } from '../request/Request';
import { recordOf, type Sent, saysNo, textOf } from '../request/reading';
import { bareWord, parseJson } from '../request/replyText';
import type { Server } from '../Server';
import { readDetailInfo } from './ServerDetailInfo';

const licenseRecord = recordOf({ macAddress: textOf });

/** Reads a bare session id as a reply with nothing else in it. What is neither that nor JSON gives nothing. */
export function readLoginBody(body: unknown): unknown {
  if (typeof body === 'object') return body; // a script-wrapped reply comes as a record
  const text = String(body ?? '');
  const value = parseJson(text);
  if (typeof value === 'object' || typeof value === 'boolean') return value;
  // Digits stay the text they came as: a long number would be rounded.
  const sessionId = bareWord(typeof value === 'string' ? value : text);
  return sessionId && { sessionId };
}

/**
 * Whether a failed request has brought the recorder's own refusal. A status of 401 is about the log-in to the web service itself, and
 * a server error or a page says nothing of a log-in.
 */
export const isLoginRefused = ({ status, responseText }: FailedRequest): boolean =>
  status === 403 || (status !== 401 && status < 500 && saysNo(responseText));

/** Takes over the log-in of a recorder of any age and returns its token, if it has one. */
export function takeAnyLogin(server: Server, reply: Sent, username: string): string | undefined {
  if (reply.address !== undefined || reply.name !== undefined) return takeLogin(server, reply, username);
  takeSession(server, reply, username);
  return textOf(reply.token);
}

/** Takes over a full reply and returns its token. One without a session changes nothing. */
export function takeLogin(server: Server, reply: Sent, username: string): string | undefined {
  takeSession(server, reply, username);
  server.name = textOf(reply.name) || server.name;
  server.detailInfo = readDetailInfo(reply);
  const license = licenseRecord(reply.licenseInfo);
  if (license) server.macAddress = license.macAddress;
  const permissions = readPermissions(reply);
  server.setUserGroup(permissions);
  // The older form reports the level of the user, who is in no group there.
  if (permissions instanceof UserPermissions && server.userGroup)
    server.userGroup.accessLevel = accessLevelType.unknown;
  return textOf(reply.token);
}

function takeSession(server: Server, reply: Sent, username: string): void {
  server.sessionId = readSession(reply);
  server.username = username;
}

export function readSession({ sessionId }: Sent): string {
  const session = bareWord(textOf(sessionId) ?? '');
  if (!session) throw new TypeError('a log-in without a session');
  return session;
}
