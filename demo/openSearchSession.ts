import type { DemoRequest } from './http';
import type { Search } from './Search';
import type { Session } from './Sessions';
import type { Site } from './Site';
import type { Visitor } from './visitors';

/** Gives a search a session of its own, with the visitor's rights. It ends with the visitor's log-in. */
export function openSearchSession(
  site: Site,
  { incoming }: DemoRequest,
  { recorder, group, s }: Visitor,
  search: Search,
): Session {
  const parent = site.sessions.use(s);
  const address = incoming.socket.remoteAddress ?? '';
  return site.sessions.open({ recorder, username: parent?.username ?? '', group, address, parent, search });
}
