import { urls } from '../www/scripts/api-v2/head/urls';
import type { DemoRequest } from './http';
import { Refusal, sessionExpired } from './Refusal';
import { hasAudio, hasCamera, maySearch, mayWatch } from './rights';
import type { Site } from './Site';
import type { AudioDevice, Camera, Recorder, UserGroup } from './site/records';

/** Someone who asks for a recorder's data, and what they may do there. */
export type Visitor = {
  recorder: Recorder;
  group: UserGroup;
  /** By what they call the recorder: the session of a log-in, or the recorder's id without one. */
  s: string;
};

/**
 * The recorders that a request asks, in its order. One session that no longer holds refuses all of it.
 *
 * @param find passes over such a session where it is `findVisitor`
 */
export function visitorsOf(site: Site, request: DemoRequest, find: typeof findVisitor = enter): Visitor[] {
  const visitors = request.data.getAll('s').flatMap((s) => find(site, s) ?? []);
  // Any foreign page can ask for a script: only the key tells our own pages from those. Clients ask for the
  // security devices without it.
  const isScript = request.query.has('callback') && request.path !== urls.securityIntegrationDevices;
  if (isScript) requireKey(site, request, visitors);
  return visitors;
}

/** For the operations that concern a single recorder. */
export function visitorOf(site: Site, request: DemoRequest): Visitor {
  const [visitor] = visitorsOf(site, request);
  if (!visitor) throw sessionExpired();
  return visitor;
}

/** Lets in who names a session that holds, or a recorder that is open to all. */
export function enter(site: Site, s: string | null): Visitor {
  const visitor = findVisitor(site, s);
  if (!visitor) throw sessionExpired();
  return visitor;
}

export function findVisitor(site: Site, s: string | null): Visitor | undefined {
  if (s === null) return undefined;
  const session = site.sessions.use(s);
  if (session) return { recorder: session.recorder, group: session.group, s };
  const open = site.recorders.find(({ id, needsLogin }) => `${id}` === s && !needsLogin);
  return open && { recorder: open, group: open.passthrough, s };
}

export const visibleCameras = ({ recorder, group }: Visitor): Camera[] =>
  recorder.cameras.filter(
    ({ id, searchOnly }) =>
      hasCamera(group, id) && ((mayWatch(group) && !searchOnly) || maySearch(group, 'cameras')),
  );

export const visibleAudio = ({ recorder, group }: Visitor): AudioDevice[] =>
  recorder.audioDevices.filter(({ id }) => hasAudio(group, id));

/** A log-in proves enough; without one, the web service's key must come along. */
export function requireKey(site: Site, { data }: DemoRequest, visitors: readonly Visitor[]): void {
  const isOpen = visitors.some(({ recorder, s }) => s === `${recorder.id}`);
  if (isOpen && data.get('key') !== site.resourceKey) throw new Refusal('Resource key required');
}

/** By what the client calls a recorder: as it asked for it, or by the id when it didn't ask. */
export const referenceTo = (recorder: number, visitors: readonly Visitor[]): string =>
  visitors.find((visitor) => visitor.recorder.id === recorder)?.s ?? `${recorder}`;
