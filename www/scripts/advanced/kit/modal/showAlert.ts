import { untilReleased } from '@brinmoor/presses';
import { html, type TemplateResult } from 'lit-html';
import { _ } from '../../core/texts';
import { openModal } from './openModal';

type Alert = {
  text: string | TemplateResult;
  title: string;
  callbacks: (() => void)[];
  until?: AbortSignal | undefined;
};

/** The first of them is on the screen, and the others wait for their turn. */
const alerts: Alert[] = [];
let waiting: (() => void)[] = [];

/**
 * Tells the user something. An alert that is shown or waits already doesn't come twice, however many requests have failed
 * for the same reason.
 * @param onOk is called when the user has pressed "OK", and not when the alert is closed in another way
 * @param until takes the alert back, since it isn't true any more
 */
export function showAlert(
  text: string | TemplateResult,
  title = _('Alert'),
  onOk?: () => void,
  until?: AbortSignal,
): void {
  const callbacks = onOk ? [onOk] : [];
  const same = alerts.find((other) => other.title === title && isSame(other.text, text));
  if (same) return void same.callbacks.push(...callbacks);
  alerts.push({ text, title, callbacks, until });
  if (alerts.length === 1) openFirst();
}

/** Resolves once the user has been told everything. A dialog that opens by itself would hide what they have yet to read. */
export const waitForAlerts = (): Promise<void> =>
  new Promise((resolve) => {
    if (alerts.length === 0) resolve();
    else waiting.push(resolve);
  });

/** An alert would take the focus from what is being held, such as a camera. */
function openFirst(): void {
  const isReleased = untilReleased();
  if (isReleased) return void isReleased.then(openFirst);
  const [alert] = alerts;
  if (!alert) {
    for (const resolve of waiting) resolve();
    waiting = [];
    return;
  }
  const dialog = openModal({
    title: alert.title,
    content: html`<p class="message">${alert.text}</p>`,
    buttons: { ok: { text: _('OK') } },
    className: 'alertDialog',
    isMessage: true,
    onClosed: (by) => {
      alerts.shift();
      openFirst();
      if (by === 'ok') for (const onOk of alert.callbacks) onOk();
    },
  });
  if (alert.until?.aborted) dialog.close();
  else alert.until?.addEventListener('abort', () => dialog.close(), { once: true });
}

/** Whether two texts or templates say the same. A template is a new object each time it is made. */
const isSame = (one: unknown, other: unknown): boolean =>
  one === other ||
  (isTemplate(one) &&
    isTemplate(other) &&
    one.strings === other.strings &&
    one.values.every((value, index) => isSame(value, other.values[index])));

const isTemplate = (value: unknown): value is TemplateResult =>
  typeof value === 'object' && value !== null && 'strings' in value;
