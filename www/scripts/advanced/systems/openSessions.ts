import type { Server } from '../../api-v2/Server';

/** Something that a web service keeps for this page beside its log-ins, such as a search. */
export type OpenSession = {
  readonly server: Server;
  /** Has it ended, once, however often it is called. Resolves when the web service has answered. */
  end(): Promise<void>;
};

/** All of them. Each one comes and goes by itself. */
export const openSessions = new Set<OpenSession>();

/** Ends those of one system, or all of them. The requests go out at once, and outlive the page. */
export const endOpenSessions = (systemId?: string): Promise<unknown> =>
  Promise.all(
    [...openSessions]
      .filter(({ server }) => systemId === undefined || server.id === systemId)
      .map((session) => session.end()),
  );
