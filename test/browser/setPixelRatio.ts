import { onTestFinished } from 'vitest';
import { cdp } from 'vitest/browser';

/** A width and a height of 0 leave the window as it is. */
type Metrics = { width: 0; height: 0; deviceScaleFactor: number; mobile: false };

declare module 'vitest/browser' {
  interface CDPSession {
    send(method: 'Emulation.setDeviceMetricsOverride', metrics: Metrics): Promise<void>;
  }
}

/** Moves the window to a screen that has so many pixels for each of the page's, until the running test ends. */
export async function setPixelRatio(ratio: number): Promise<void> {
  const set = (deviceScaleFactor: number) =>
    cdp().send('Emulation.setDeviceMetricsOverride', {
      width: 0,
      height: 0,
      deviceScaleFactor,
      mobile: false,
    });
  onTestFinished(() => set(1));
  await set(ratio);
}
