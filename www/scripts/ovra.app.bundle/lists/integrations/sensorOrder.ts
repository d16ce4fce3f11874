import type * as KZWEB2 from '../../../api-v2';
import { sensorTypeSortPriority } from '../../libs/securityIntegrations/SecurityIntegrationsUtils';

/* The orders in which lists show sensors before the user chooses another. None depends on which answer came last. */

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

const compare = <Value extends string | number>(one: Value, other: Value): number =>
  Number(one > other) - Number(one < other);

const byPlace = ({ device: { server: one } }: Sensor, { device: { server: other } }: Sensor): number =>
  compare(one.service.name, other.service.name) ||
  compare(one.service.slug, other.service.slug) ||
  compareIds(one.id, other.id);

/** Numbers by their value, also where they come as texts. */
const compareIds = (one: string | number, other: string | number): number =>
  Number(one) - Number(other) || compare(`${one}`, `${other}`);

/** By web service, recorder, kind and name. */
export const defaultDoorSort = (one: Sensor, other: Sensor): number =>
  byPlace(one, other) ||
  sensorTypeSortPriority(one) - sensorTypeSortPriority(other) ||
  compare(one.name.toLowerCase(), other.name.toLowerCase());

/** By web service, recorder and device, and then as the device lists them. */
export const defaultSensorsSort = (one: Sensor, other: Sensor): number =>
  byPlace(one, other) || compareIds(one.device.id, other.device.id);
