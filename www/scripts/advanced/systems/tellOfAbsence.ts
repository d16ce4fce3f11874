import { formatString } from '@brinmoor/localization/formatString';
import type { SystemRecord } from '../core/records';
import { _ } from '../core/texts';
import { showAlert, waitForAlerts } from '../kit/modal/showAlert';
import { byName } from './order';
import { followProgress, progressOf } from './progress';

/** Those of which the user will be told next. */
const untold = new Set<SystemRecord>();

/**
 * Tells that a system could not be had. Many may fail at once, so those that do so while the user reads an alert share the next one.
 * It goes by itself once they are there: nobody may be at the desk.
 */
export async function tellOfAbsence(system: SystemRecord): Promise<void> {
  untold.add(system);
  if (untold.size > 1) return;
  await waitForAlerts();
  const absent = [...untold].filter(isAbsent);
  untold.clear();
  if (absent.length === 0) return;
  const over = new AbortController();
  followProgress(() => absent.some(isAbsent) || over.abort(), over.signal);
  const servers = absent.map(({ server }) => server).toSorted(byName);
  const names = servers.map(({ name }) => name).join(', ');
  showAlert(formatString(_('You cannot access {0} right now.'), [names]), undefined, undefined, over.signal);
}

const isAbsent = (system: SystemRecord): boolean => !['loaded', 'idle'].includes(progressOf(system));
