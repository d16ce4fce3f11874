/*
 * Serves the other direction, speech to a device: one function gives an address to post to, the
 * other posts a body itself and hands the device back with the status.
 */
import { urls } from '../head/urls';
import { type Callback, call, readConfirmation } from '../request/call';
import { withFields } from '../request/mediaAddress';
import type { AudioDevice } from '../video';

const fieldsOf = ({ server, id }: AudioDevice, type?: string) => ({ s: server.sessionId, a: id, type });

export const getTalkBackAddress = (device: AudioDevice, type: string): string =>
  withFields(device.server.service.url() + urls.audio, fieldsOf(device, type), '&');

export function sendAudio(
  device: AudioDevice,
  callback: Callback<[AudioDevice]>,
  body: Blob | BufferSource,
  type?: string,
): void {
  // Throws to the caller at once, so `callback` never hears of a device that can't play sound.
  if (!device.enabled || !device.supportsOutput) {
    throw new Error('Audio device is not enabled or does not support audio output.');
  }
  const path = `${withFields(urls.audio, fieldsOf(device, type), ';')};`;
  const report: Callback = (status) => callback(status, device);
  call(device.server.service, { path, method: 'POST', body }, report, readConfirmation);
}
