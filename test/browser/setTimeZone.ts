import { onTestFinished } from 'vitest';
import { cdp } from 'vitest/browser';

declare module 'vitest/browser' {
  interface CDPSession {
    send(method: 'Emulation.setTimezoneOverride', zone: { timezoneId: string }): Promise<void>;
  }
}

/** Moves the browser to another time zone, such as "Europe/Berlin", until the running test ends. */
export async function setTimeZone(timezoneId: string): Promise<void> {
  const set = (timezoneId: string) => cdp().send('Emulation.setTimezoneOverride', { timezoneId });
  onTestFinished(() => set(''));
  await set(timezoneId);
}
