import type * as KZWEB2 from '../../../api-v2';
import { DeviceTypes } from '../../libs/device/DeviceTypes';
import { DeviceUtils } from '../../libs/device/DeviceUtils';
import ServiceStore from '../ServiceStore';

/** Whether the notifications of a web service can reach this phone. Android gets them only by Firebase Cloud Messaging. */
export const reachesPhone = (service: KZWEB2.Service | null | undefined): boolean =>
  DeviceUtils.getDeviceType() !== DeviceTypes.android ||
  (service != null && ServiceStore.getServiceFCMCapability(service));

/** The addresses of the web services that have said that they can't. */
export const listAddressesToUpdate = (): readonly string[] =>
  Object.entries(ServiceStore.getFCMCapability()).flatMap(([key, isCapable]) =>
    isCapable ? [] : (ServiceStore.getService(key)?.hostUrl ?? []),
  );
