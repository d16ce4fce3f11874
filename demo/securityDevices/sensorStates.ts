import { without } from 'es-toolkit';
import { toUtcText } from '../dates';
import type { SecurityDevice, Sensor, SensorRecord } from '../site/securityDevices';

/** Lets some states of a sensor end and others begin. */
export function change(
  sensor: Sensor,
  { ends = [], begins = [] }: { ends?: number[]; begins?: number[] },
): void {
  sensor.status = [...without(sensor.status, ...ends, ...begins), ...begins];
}

const KEPT_RECORDS = 5;

/** Adds what has just happened to what the sensor remembers. */
export function keepRecord(sensor: Sensor, record: Omit<SensorRecord, 'statusTimestamp'>): void {
  const now = toUtcText(Date.now());
  sensor.persistedStatus = [...sensor.persistedStatus, { ...record, statusTimestamp: now }].slice(
    -KEPT_RECORDS,
  );
}

const coming = new WeakMap<Sensor, NodeJS.Timeout>();

/** Whatever was to happen to the sensor before that no longer does. */
export function later(sensor: Sensor, milliseconds: number, happen: () => void): void {
  clearTimeout(coming.get(sensor));
  coming.set(sensor, setTimeout(happen, milliseconds).unref());
}

/** The sensors of a type that another one contains. */
export const partsOf = ({ sensors }: SecurityDevice, { inputs }: Sensor, type: number): Sensor[] =>
  sensors.filter((sensor) => sensor.type === type && inputs.includes(sensor.sensorId));

/** The sensors of a type that contain another one. */
export const ownersOf = ({ sensors }: SecurityDevice, { sensorId }: Sensor, type: number): Sensor[] =>
  sensors.filter((sensor) => sensor.type === type && sensor.inputs.includes(sensorId));
