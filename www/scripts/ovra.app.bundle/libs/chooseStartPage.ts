import { Permission } from '../types/Permission';
import type { Permissions } from '../types/Permissions';
import { type PageType, PageTypes } from './PageTypes';

/**
 * The first page that a user may see.
 *
 * @param isPromptDue whether there is no web service yet
 */
export function chooseStartPage(permissions: Permissions, isPromptDue: boolean): PageType {
  if (permissions.hasPermission(Permission.live.base)) return PageTypes.live;
  if (permissions.hasPermission(Permission.search.base)) return PageTypes.searchSelection;
  return isPromptDue ? PageTypes.serverStartPage : PageTypes.configuration;
}
