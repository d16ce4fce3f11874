import * as KZWEB2 from '../../../api-v2';
import type { StoreHandle } from '../../libs/appFlux';
import AssociationStore from '../AssociationStore';
import AudioDeviceStore from '../AudioDeviceStore';
import HostDeviceStore from '../HostDeviceStore';
import SecurityIntegrationsStore from '../SecurityIntegrationsStore';
import SoftTriggerStore from '../SoftTriggerStore';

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

/** The given stores with those that tell of associations and of the items in them: for `useStores`. */
export function withAssociationAggregator(
  stores: readonly StoreHandle<unknown>[] = [],
): readonly StoreHandle<unknown>[] {
  return [
    ...new Set([
      ...stores,
      AssociationStore,
      AudioDeviceStore,
      HostDeviceStore,
      SecurityIntegrationsStore,
      SoftTriggerStore,
    ]),
  ];
}
