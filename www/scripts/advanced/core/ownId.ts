import type { ItemId } from '../../api-v2/ItemId';

/**
 * The id of a map or a group within its system. The web service puts the session id and a "_" before it, which are others after
 * the next log-in. No session id has a "_" in it.
 */
export const ownId = (id: ItemId): string => `${id}`.replace(/^[^_]*_/, '');
