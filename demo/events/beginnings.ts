import { EventMonitorLinkSourceTypes } from '../../www/scripts/api-v2/head/eventTypes';
import type { Site } from '../Site';
import { watchSensor } from '../securityDevices/sensorStates';
import { type Link, sensorExtras } from '../site/incidents';
import type { Recorder } from '../site/records';

type Place = Pick<Site, 'recorders' | 'occurrences'>;

/** That something began which links may wait for. */
type Beginning = {
  recorder: number;
  /** One of `EventMonitorLinkSourceTypes`. */
  type: number;
  id: number;
  /** Tells apart what the same item may do. */
  extraId?: string;
  /** Milliseconds since 1970; now, unless told otherwise. */
  time?: number;
};

/** What triggers a link of event monitoring. */
type Source = NonNullable<Link['source']> & { recorder: number; guid: string };

/** All that is of one of `EventMonitorLinkSourceTypes`. */
export const sourcesOf = ({ recorders }: Pick<Site, 'recorders'>, type: number): Source[] =>
  recorders.flatMap(({ id, profiles }) =>
    profiles.flatMap(({ events }) =>
      events.flatMap(({ guid, source }) => (source?.type === type ? { recorder: id, ...source, guid } : [])),
    ),
  );

/** Triggers the links that wait for this. */
export function begin(site: Place, { type, recorder, id, extraId = '', time = Date.now() }: Beginning): void {
  const meant = sourcesOf(site, type).filter(
    (source) =>
      source.recorder === recorder &&
      (source.any || source.id === `${id}`) &&
      (source.extra === '' || source.extra === extraId),
  );
  for (const { guid } of meant) site.occurrences.note({ recorder, guid, id: `${id}`, extraId, time });
}

/** Triggers the links that wait for a recorder's sensors, whoever or whatever changes them. */
export function watchSensors(site: Place, recorder: Recorder): void {
  for (const sensor of recorder.securityDevices.flatMap(({ sensors }) => sensors)) {
    const type = EventMonitorLinkSourceTypes.SecurityIntegration;
    watchSensor(sensor, (attention) =>
      begin(site, { recorder: recorder.id, type, id: sensor.sensorId, extraId: sensorExtras[attention] }),
    );
  }
}
