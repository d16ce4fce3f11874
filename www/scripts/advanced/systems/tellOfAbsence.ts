import { formatString } from '@brinmoor/localization/formatString';
import { html } from 'lit-html';
import type { SystemRecord } from '../core/records';
import { _ } from '../core/texts';
import { showAlert, waitForAlerts } from '../kit/modal/showAlert';
import { byName } from './order';
import { followProgress, progressOf } from './progress';

/** Those of which the user will be told next. */
const untold = new Set<SystemRecord>();
/** Those that the alert names, and its text, which is in the page for as long as the user reads it. */
let told: SystemRecord[] = [];
const text = document.createElement('span');

/**
 * Tells that a system could not be had. Many may fail at once, so those that do so while the user reads this alert are added to it,
 * and those that do so while they read another one share the next. It goes by itself once they are there: nobody may be at the desk.
 */
export async function tellOfAbsence(system: SystemRecord): Promise<void> {
  if (text.isConnected) {
    name([...told, system]);
    return;
  }
  untold.add(system);
  if (untold.size > 1) return;
  await waitForAlerts();
  name([...untold]);
  untold.clear();
  if (told.length === 0) return;
  const over = new AbortController();
  followProgress(() => {
    name(told);
    if (told.length === 0) over.abort();
  }, over.signal);
  showAlert(html`${text}`, undefined, undefined, over.signal);
}

/** Puts those into the text that are still absent. */
function name(systems: readonly SystemRecord[]): void {
  told = [...new Set(systems)].filter(isAbsent);
  const servers = told.map(({ server }) => server).toSorted(byName);
  const names = servers.map((server) => server.name).join(', ');
  text.textContent = formatString(_('You cannot access {0} right now.'), [names]);
}

const isAbsent = (system: SystemRecord): boolean => !['loaded', 'idle'].includes(progressOf(system));
