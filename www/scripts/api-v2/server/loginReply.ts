import { accessLevelType } from '../head/permissionTables';
import { type PermissionsReply, readPermissions } from '../permissions/readPermissions';
import { textOf } from '../request/call';
import { bareWord, parseJson } from '../request/replyText';
import type { Server } from '../Server';
import { type DetailReply, readDetailInfo } from './ServerDetailInfo';

export type LoginReply = PermissionsReply &
  DetailReply & { sessionId?: string | number; name?: string; token?: string };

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

/** Takes over the log-in of a recorder of any age and returns its token, if it has one. */
export function takeAnyLogin(server: Server, reply: LoginReply, username: string): string | undefined {
  if (reply.address !== undefined || reply.name !== undefined) return takeLogin(server, reply, username);
  takeSession(server, reply, username);
  return reply.token;
}

/** Takes over a full reply and returns its token. One that can't be read changes nothing. */
export function takeLogin(server: Server, reply: LoginReply, username: string): string | undefined {
  const permissions = readPermissions(reply);
  const name = textOf(reply.name);
  takeSession(server, reply, username);
  if (name) server.name = name;
  server.detailInfo = readDetailInfo(reply);
  if (reply.licenseInfo) server.macAddress = reply.licenseInfo.macAddress;
  server.setUserGroup(permissions);
  // The older form reports the level of the user, who is in no group there.
  if (!reply.group && server.userGroup) server.userGroup.accessLevel = accessLevelType.unknown;
  return reply.token;
}

function takeSession(server: Server, reply: LoginReply, username: string): void {
  server.sessionId = readSession(reply);
  server.username = username;
}

export function readSession({ sessionId }: LoginReply): string {
  const session = bareWord(String(sessionId ?? ''));
  if (!session) throw new TypeError('a log-in without a session');
  return session;
}
