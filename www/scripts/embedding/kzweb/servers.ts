import { isRefusal, listIn, type Reply, readRecord } from './replies';
import { askAndWait, askForList, type Callback, pairs } from './requests';
import { idOf, noteSession, type Server, type ServerEntry, type ServerOrId } from './Server';
import { askOtherSite, createHandler, createTextHandler, requireCallback } from './scriptCalls';

/** The recorders behind the web service. */
export function getServers(callback?: Callback): Server[] | 2 | -1 {
  if (kzweb.targetHost !== -1) return askOtherSite('processServers', kzweb.serverListURL, callback);
  // Only whoever waits gets the usual values for what the list doesn't tell.
  const read = callback ? readServers : readCompleteServers;
  return askForList(kzweb.serverListURL, callback, (reply) => [read(reply)]);
}

const readServers = (reply: Reply) =>
  createServers(reply, (server, { name, id, login }) => server.set(name, id, login));

const readCompleteServers = (reply: Reply) => createServers(reply, (server, entry) => server.set(entry));

function createServers(reply: Reply, fill: (server: Server, entry: ServerEntry) => void): Server[] {
  if (reply.CSRF === true && kzweb.key === '-1') kzweb.key = -1;
  return listIn<ServerEntry>(reply, 'list').map((entry) => {
    const server = new kzweb.Server();
    fill(server, entry);
    return server;
  });
}

export const processServers = createHandler((reply) => [readServers(reply)]);

const WRONG_LOGIN = 'Incorrect Password/Username';

/**
 * Logs in to a recorder and gives the reply, which tells the session. On another site the password travels in the address,
 * where logs and proxies may keep it: pages had better log in through `KZWEB2` there.
 */
export function loginServer(server: ServerOrId, u: string, p: string, callback?: Callback): string | 2 | -1 {
  const s = idOf(server);
  if (kzweb.targetHost !== -1) {
    requireCallback(callback);
    const fields = pairs({ u, p, l: 1, output: 'json', s }, '&');
    return askOtherSite('processJSON', `${kzweb.loginURL}?${fields}`, callback);
  }
  const answer = askAndWait(kzweb.loginURL, pairs({ u, p, l: 1, s, output: 'json' }, '&'));
  if (answer?.status === 403) throw new Error(WRONG_LOGIN);
  if (answer?.status !== 200) return -1;
  // The first web services tell the session as a bare text, and refuse with a page.
  const { text } = answer;
  const isRefused = isRefusal(text) || text.includes('<body>') || (text.startsWith('{') && !readRecord(text));
  if (isRefused) throw new Error(WRONG_LOGIN);
  noteSession(`${readRecord(text)?.sessionId ?? text}`, s);
  return text;
}

/** The replies to a log-in, a speed and a step. */
export const processJSON = createTextHandler((reply) => [reply]);

export function logoutServer(server: ServerOrId): void {
  const path = `${kzweb.logoutURL}?${pairs({ s: idOf(server) })}`;
  if (kzweb.targetHost === -1) {
    fetch(kzweb.subdir + path).catch(() => {}); // the session ends by itself in time
    return;
  }
  const call = new kzweb.ndCall();
  call.setTargetOnly(kzweb.targetHost + path);
  call.makeCall();
}
