import { noop } from 'es-toolkit';

/** Will own the microphone while the user talks. Nothing is captured yet, so there is nothing to prepare or end. */
export const AudioCaptureController = { init: noop, stopAudioCapture: noop, cleanup: noop };
