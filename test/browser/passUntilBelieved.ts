import { vi } from 'vitest';

/** With stopped timers, asks as often as it takes, and over as much time, until whatever a list lacks is believed to be gone. */
export async function passUntilBelieved(ask: () => Promise<unknown> | undefined): Promise<void> {
  for (let times = 0; times < 3; times++) {
    vi.advanceTimersByTime(10_000);
    await ask();
  }
}
