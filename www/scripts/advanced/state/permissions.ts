import { type Mode, mode, type Sidebar, sidebar } from '../core/types';
import { getLoadedServers } from './queries';

/** For each section, whether a mode may offer it. */
export type AllowedSections = Record<Sidebar, boolean>;

/**
 * What the loaded systems allow their users, all taken together. A system whose permissions aren't known counts for
 * nothing, and takes nothing from the others.
 */
export function getAllowedSections(): { live: AllowedSections; search: AllowedSections } {
  const permissions = getLoadedServers().map((server) => server.getCurrentPermissions());
  const allowedIn = (area: 'livePermissions' | 'searchPermissions'): AllowedSections => {
    const isAllowed = (section: Sidebar) =>
      permissions.some((record) => record?.[area]?.base === true && record[area][section]);
    const sections = Object.values(sidebar).map((section) => [section, isAllowed(section)]);
    return Object.fromEntries(sections) as AllowedSections;
  };
  return { live: allowedIn('livePermissions'), search: allowedIn('searchPermissions') };
}

/** Whether the loaded systems let the user into a mode. The configuration is open to everyone. */
export function isModeAllowed(wanted: Mode): boolean {
  const { live, search } = getAllowedSections();
  if (wanted === mode.live) return Object.values(live).includes(true);
  return wanted === mode.configuration || search.cameras;
}
