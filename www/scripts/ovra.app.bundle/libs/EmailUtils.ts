import type { Clock } from '@brinmoor/recordings';
import { getPhoneShell } from '../host/phoneShell';
import type { Camera } from '../types/Camera';
import { openInSystemBrowser } from './device/UrlUtils';
import { dateTimeText, formatString } from './UiUtils';

/** Whether a text holds something like an address. The mail program has the last word. */
export const isValidEmailAddress = (text: string): boolean => /[^@]+@[^@]+\.\S{2,4}/.test(text);

export const canNativelyComposeEmail = (): boolean => Boolean(getPhoneShell()?.composeEmail);

/** Begins a message, in the phone's own composer or else in the mail program. What becomes of it, nobody tells. */
export function composeEmail(recipient = '', subject = '', body = ''): void {
  const compose = getPhoneShell()?.composeEmail;
  if (compose) {
    void compose({ recipient, subject, body }).catch(() => undefined);
    return;
  }
  // Mail programs may look for the "@" of an address before they decode it.
  const to = encodeURIComponent(recipient).replaceAll('%40', '@');
  const text = encodeURIComponent(body.replace(/\r?\n/g, '\r\n'));
  openInSystemBrowser(`mailto:${to}?body=${text}&subject=${encodeURIComponent(subject)}`);
}

/** What a picture of a camera is sent with. Its receiver doesn't know by which clock the sender reads the time. */
export function messageBodyForFrame({ time, item }: { time: Date; item: Camera }, clock: Clock): string {
  const timeText = `${dateTimeText(time, true, clock)} (${clock.zoneText(time)})`;
  return [
    formatString(KZ._('Time: {0}'), [timeText]),
    formatString(KZ._('Camera: {0}'), [item.name]),
    item.server && formatString(KZ._('System: {0}'), [item.server]),
  ].join('\n');
}
