import { difference, without } from 'es-toolkit';
import { toUtcText } from '../dates';
import type { SecurityDevice, Sensor, SensorRecord } from '../site/securityDevices';
import type { SensorStates } from '../steering';
import { type Attention, attentionOf } from './attention';

const watches = new WeakMap<Sensor, (attention: Attention) => void>();

/** Tells when a sensor begins to want attention, for as long as there is the sensor. */
export const watchSensor = (sensor: Sensor, onAttention: (attention: Attention) => void): void =>
  void watches.set(sensor, onAttention);

/** Whatever a sensor reports from now on goes through here, so that nothing begins unnoticed. */
export function report(sensor: Sensor, states: Partial<SensorStates>): void {
  const before = attentionOf(sensor);
  Object.assign(sensor, states);
  for (const attention of difference(attentionOf(sensor), before)) watches.get(sensor)?.(attention);
}

/** Lets some states of a sensor end and others begin. */
export function change(
  sensor: Sensor,
  { ends = [], begins = [] }: { ends?: number[]; begins?: number[] },
): void {
  report(sensor, { status: [...without(sensor.status, ...ends, ...begins), ...begins] });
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
