import { onTestFinished } from 'vitest';
import { cdp } from 'vitest/browser';

type Media = { features: { name: 'forced-colors'; value: 'active' | 'none' }[] };

declare module 'vitest/browser' {
  interface CDPSession {
    send(method: 'Emulation.setEmulatedMedia', media: Media): Promise<void>;
  }
}

/** Until the running test ends, the page has the few colours of a contrast theme in place of its own. */
export async function playContrastTheme(): Promise<void> {
  const set = (value: 'active' | 'none') =>
    cdp().send('Emulation.setEmulatedMedia', { features: [{ name: 'forced-colors', value }] });
  onTestFinished(() => set('none'));
  await set('active');
}
