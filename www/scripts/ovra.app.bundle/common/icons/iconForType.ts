import * as KZWEB2 from '../../../api-v2';
import { Icons } from './Icons';

/** The icon of an event-monitoring profile, by what it shows. */
export function iconForType(type: number): string {
  switch (type) {
    case KZWEB2.EventMonitorProfileTypes.Video:
      return Icons.eventMonitoringProfilePanel;
    case KZWEB2.EventMonitorProfileTypes.View:
      return Icons.eventMonitoringProfileView;
    default:
      return Icons.eventMonitoring;
  }
}
