/*
 * Lets the phone's first answer about the microphone fail, and expects that coming back to the
 * application asks again.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { followMicrophone } from './followMicrophone';

test('a phone whose microphone could not be asked about is asked again when the user comes back', async () => {
  const phone = startFakePhone();
  const isSupported = vi.fn(async () => true).mockRejectedValueOnce(new Error('Busy'));
  Object.assign(phone.shell.audioInput ?? {}, { isSupported });
  const told: boolean[] = [];
  onTestFinished(followMicrophone((isAvailable) => void told.push(isAvailable)));
  // The first look must have failed before the phone resumes. It tells nothing, so `told` holds
  // just the second answer.
  await expect.poll(() => isSupported.mock.settledResults[0]?.type).toBe('rejected');
  phone.resume();
  await expect.poll(() => told).toEqual([true]);
});
