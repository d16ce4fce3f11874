import { Permission } from '../../types/Permission';
import PermissionsStore from '../PermissionsStore';

/** Whether the user may see what a recorder has recorded. */
export const maySearch = (serverKey: string): boolean =>
  PermissionsStore.getServerPermissions(serverKey)?.hasPermission(Permission.search.base) ?? false;
