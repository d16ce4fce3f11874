import type { Permissions } from '../types/Permissions';
import type { NavEntry } from './NAV_STRUCTURE';

/** The entries that a user may see. What is allowed under a heading that is not takes the heading's place. */
export const filterEntries = (entries: readonly NavEntry[], permissions: Permissions): NavEntry[] =>
  entries.flatMap((entry) => {
    const children = entry.children && filterEntries(entry.children, permissions);
    const isAllowed = entry.permissions === undefined || permissions.hasPermission(entry.permissions);
    if (!isAllowed) return children ?? [];
    return children ? { ...entry, children } : entry;
  });
