import { uniqBy } from 'es-toolkit';
import { EventMonitorLinkSourceTypes } from '../../www/scripts/api-v2/head/eventTypes';
import type { Site } from '../Site';
import { watchSensor } from '../securityDevices/sensorStates';
import { type Link, sensorExtras } from '../site/incidents';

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

/** Triggers the links that wait for this. */
export function begin(site: Place, { recorder, type, id, extraId = '', time = Date.now() }: Beginning): void {
  const isMeant = ({ source }: Link, holder: number) =>
    source?.type === type &&
    (source.recorder ?? holder) === recorder &&
    (source.any || source.id === `${id}`) &&
    (source.extra === '' || source.extra === extraId);
  const links = site.recorders.flatMap((holder) =>
    holder.profiles.flatMap(({ events }) => events.filter((link) => isMeant(link, holder.id))),
  );
  for (const { guid } of uniqBy(links, (link) => link.guid)) {
    site.occurrences.note({ recorder, guid, id: `${id}`, extraId, time });
  }
}

/** Triggers the links that wait for a sensor, whoever or whatever changes it. */
export function watchSensors(site: Place): void {
  for (const { id: recorder, securityDevices } of site.recorders) {
    for (const sensor of securityDevices.flatMap(({ sensors }) => sensors)) {
      const type = EventMonitorLinkSourceTypes.SecurityIntegration;
      watchSensor(sensor, (attention) =>
        begin(site, { recorder, type, id: sensor.sensorId, extraId: sensorExtras[attention] }),
      );
    }
  }
}
