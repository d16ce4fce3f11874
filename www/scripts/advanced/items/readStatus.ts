import { triggerState } from '../../api-v2/head/states';
import { StatusTriggerItem } from '../../api-v2/server/statusRecords';
import { _ } from '../core/texts';
import type { ItemStatus } from './StatusWatch';

/** How a camera, a soft trigger or a map is, for all that show it. */
export type Condition = {
  /** The camera sees motion, or the soft trigger is on; for a map, that goes for any of its cameras. */
  readonly isActive: boolean;
  readonly isLost: boolean;
  readonly isKnown: boolean;
  /** Empty where there is nothing to tell. */
  readonly text: string;
};

export function readStatus(status: ItemStatus | undefined): Condition {
  const calm = { isActive: false, isLost: false, isKnown: true, text: '' };
  const unknown = { ...calm, isKnown: false, text: _('Unknown') };
  if (!status) return unknown;
  if (status instanceof StatusTriggerItem) {
    if (status.triggerState === triggerState.on) return { ...calm, isActive: true, text: _('Alarm') };
    return status.triggerState === triggerState.off ? { ...calm, text: _('Normal') } : unknown;
  }
  const { motion, loss } = status;
  return {
    isActive: motion,
    isLost: loss,
    isKnown: true,
    text: loss ? _('Video Loss') : motion ? _('Motion') : '',
  };
}
