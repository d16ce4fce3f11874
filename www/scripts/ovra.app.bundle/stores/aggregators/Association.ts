import * as KZWEB2 from '../../../api-v2';
import HostDeviceStore from '../HostDeviceStore';

const { softTrigger, securityIntegrations, digitalPtz, audioInput, audioOutput } = KZWEB2.associationType;

/** The kinds of associated items that this device can do something with, as values of `associationType`. */
export function getSupportedAssociationTypes(): readonly number[] {
  return [
    softTrigger,
    securityIntegrations,
    digitalPtz,
    ...(HostDeviceStore.getAudioPlaybackSupported() ? [audioInput] : []),
    ...(HostDeviceStore.getAudioCaptureSupported() ? [audioOutput] : []),
  ];
}
