import type { ItemId } from '../ItemId';
import { listOf } from '../request/call';
import { countOf, countsOf } from '../request/damagedReply';
import { IETF2Date } from '../util/dates';
import type { SecurityIntegrationsDevice } from './SecurityIntegrationsDevice';
import {
  SecurityIntegrationsDeviceSensor,
  type SensorStatusRecord,
} from './SecurityIntegrationsDeviceSensor';

export type SensorReply = {
  sensorId: ItemId;
  name?: string;
  type?: number;
  direction?: number;
  availableActions?: number[];
  inputs?: ItemId[];
  defaultActionTimeout?: number;
  maxActionTimeout?: number;
  status?: number[];
  alarm?: number[];
  statusTimestamp?: string;
  statusMessage?: string;
  persistedStatus?: (Omit<SensorStatusRecord, 'statusTimestamp'> & { statusTimestamp?: string })[];
};

export const readSensor = (
  sensor: SensorReply,
  device: SecurityIntegrationsDevice,
): SecurityIntegrationsDeviceSensor =>
  new SecurityIntegrationsDeviceSensor(
    device,
    sensor.sensorId,
    sensor.name,
    countOf(sensor.type),
    sensor.direction,
    countsOf(listOf(sensor.availableActions)),
    listOf(sensor.inputs),
    sensor.defaultActionTimeout,
    sensor.maxActionTimeout,
    listOf(sensor.status),
    listOf(sensor.alarm),
    IETF2Date(sensor.statusTimestamp),
    sensor.statusMessage,
    listOf(sensor.persistedStatus).map((record) => ({
      ...record,
      statusTimestamp: IETF2Date(record.statusTimestamp),
    })),
  );
