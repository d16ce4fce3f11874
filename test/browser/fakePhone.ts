import { onTestFinished, vi } from 'vitest';
import { FakePhone } from '../../www/scripts/ovra.app.bundle/host/fake/FakePhone';
import type { PhoneShell } from '../../www/scripts/ovra.app.bundle/host/phoneShell';

/**
 * Puts a phone around the page until the running test ends. `bridges` take the place of the working ones:
 * `{ share: async () => { throw new Error('Cancelled') } }`, or `{ files: undefined }` for a phone without them.
 */
export function startFakePhone(bridges: Partial<PhoneShell> = {}): FakePhone {
  const phone = new FakePhone();
  window.phoneShell = Object.assign(phone.shell, bridges);
  onTestFinished(() => {
    window.phoneShell = undefined;
  });
  return phone;
}

/** Gives the running test a screen of another size. */
export function fakeScreen(width: number, height: number): void {
  const sizes = [
    vi.spyOn(window.screen, 'width', 'get').mockReturnValue(width),
    vi.spyOn(window.screen, 'height', 'get').mockReturnValue(height),
  ];
  onTestFinished(() => sizes.forEach((size) => void size.mockRestore()));
}
