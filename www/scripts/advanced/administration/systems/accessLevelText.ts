import { accessLevelType } from '../../../api-v2/head/permissionTables';
import { _ } from '../../core/texts';

/** What a level of access is called. One that isn't known has no name. */
export function accessLevelText(level: number): string {
  const types = accessLevelType;
  const names: Record<number, string> = {
    [types.unknown]: _('Unknown Type'),
    [types.deleteType]: _('Delete'),
    [types.none]: _('None'),
    [types.powerUser]: _('Power User'),
    [types.fullAdmin]: _('Full Admin'),
    [types.userAdmin]: _('User Admin'),
    [types.liveOnly]: _('Live Only'),
    [types.searchOnly]: _('Search Only'),
    [types.liveAndSearch]: _('Live + Search'),
  };
  return names[level] ?? '';
}
