import type { ItemId } from '../ItemId';
import type { Server } from '../Server';
import type { Servers } from '../Service';

/** The first record of this id. */
export const findById = <Item extends { id: ItemId }>(
  items: readonly Item[],
  id: ItemId | undefined,
): Item | undefined => items.find((item) => `${item.id}` === `${id}`);

/** Finds the same for many ids. To walk through thousands of records for each of them would take too long. */
export function indexById<Item extends { id: ItemId }>(
  items: readonly Item[],
): (id: ItemId) => Item | undefined {
  const byId = new Map([...items].reverse().map((item) => [`${item.id}`, item]));
  return (id) => byId.get(`${id}`);
}

/** The recorder of this session. */
export const findBySession = (servers: readonly Server[], sessionId: ItemId): Server | undefined =>
  servers.find((server) => server.sessionId === `${sessionId}`);

/** Those of the recorders whose sessions are named, in the order of the recorders. */
export const filterBySession = (servers: readonly Server[], sessionIds: readonly ItemId[]): Server[] =>
  servers.filter((server) => sessionIds.some((sessionId) => server.sessionId === `${sessionId}`));

/** The session of each recorder, as a request about them names it. */
export const sessionsOf = (servers: Servers): string[] => [servers].flat().map(({ sessionId }) => sessionId);
