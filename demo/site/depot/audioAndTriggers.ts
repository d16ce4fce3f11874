/*
 * Lists the depot's audio devices and soft triggers, with their ids in tables of their own so that
 * views, groups and bars can name them.
 */
import { audioDeviceNativeFormatTypes } from '../../../www/scripts/api-v2/head/mediaTypes';
import type { AudioDevice, Trigger } from '../records';

export const audioIds = { yard: 1, reception: 2, speaker: 3, store: 4 } as const;
export const triggerIds = { yardLights: 1, siren: 2, gate: 3 } as const;

/**
 * Spread first into each device, so that what follows wins: the intercom gets 16000 instead of
 * 8000, and the fuel store's microphone is switched off.
 */
const device = {
  enabled: true,
  format: audioDeviceNativeFormatTypes.pcm,
  frequency: 8000,
  isSearchOnly: false,
};

export const audioDevices: AudioDevice[] = [
  { ...device, id: audioIds.yard, name: 'Yard Microphone', input: true, output: false },
  {
    ...device,
    id: audioIds.reception,
    name: 'Reception Intercom',
    input: true,
    output: true,
    frequency: 16000,
  },
  { ...device, id: audioIds.speaker, name: 'Gate Speaker', input: false, output: true },
  { ...device, id: audioIds.store, name: 'Fuel Store', input: true, output: false, enabled: false },
];

/**
 * Makes a new list at each call, whereas the audio devices are one shared array.
 */
export const triggers = (): Trigger[] => [
  { id: triggerIds.yardLights, name: 'Yard Lights' },
  { id: triggerIds.siren, name: 'Siren' },
  { id: triggerIds.gate, name: 'Open Main Gate' },
];
