import { eventMetadataValueType } from '../../www/scripts/api-v2/head/eventTypes';
import type { FigureKind, Look, Sighting } from '../pictures/figures';
import type { Site } from '../Site';
import type { AnalyticRule } from '../site/incidents';
import type { Recorder } from '../site/records';

type Place = Pick<Site, 'recorders' | 'occurrences' | 'pushClients'>;

type FindSightings = (look: Look, kind: FigureKind) => readonly Sighting[];

/** As well-known text, the way recorders tell an outline. */
function toPolygon({ box: { left, top, right, bottom } }: Sighting): string {
  const corners = [
    [left, top],
    [right, top],
    [right, bottom],
    [left, bottom],
    [left, top],
  ];
  return `POLYGON((${corners.map((corner) => corner.join(' ')).join(', ')}))`;
}

const findFor = (
  { cameras }: Recorder,
  { camera, looksFor = 'person' }: AnalyticRule,
  find: FindSightings,
) => {
  const look = cameras.find(({ id }) => id === camera);
  return look ? find(look, looksFor) : [];
};

/** Tells of what a rule has found; without a sighting, of nothing that could be seen. */
function noteFinding(
  { occurrences }: Pick<Site, 'occurrences'>,
  recorder: Recorder,
  rule: AnalyticRule,
  sighting?: Sighting,
): void {
  const metadata = rule.metadata.flatMap(({ key, valueType, value }) => {
    const told =
      value ?? (sighting && valueType === eventMetadataValueType.wkt ? toPolygon(sighting) : undefined);
    return told === undefined ? [] : { key, value: told };
  });
  occurrences.noteRule({
    recorder: recorder.id,
    rule: rule.id,
    sourceId: rule.microphone ?? rule.camera,
    metadata,
    time: sighting?.time ?? Date.now(),
  });
}

/** Tells of what the rules have found that some device is to be notified of. The others would look for nobody. */
export function noteSightings(site: Place, find: FindSightings): void {
  const wanted = site.pushClients.list().flatMap(({ rules }) => rules);
  for (const recorder of site.recorders) {
    const isWanted = ({ id }: AnalyticRule) =>
      wanted.some((rule) => rule.recorder === recorder.id && rule.id === id);
    for (const rule of recorder.analyticRules.filter(isWanted)) {
      for (const sighting of findFor(recorder, rule, find)) noteFinding(site, recorder, rule, sighting);
    }
  }
}

/** Milliseconds. */
const STEP = 10 * 60_000;
const LONGEST_AGO = 12 * 3_600_000;

/**
 * Has a rule find something although nobody passes right now: it tells of whoever did last, so that its outline lies
 * around somebody.
 */
export async function setOffRule(
  site: Pick<Site, 'occurrences'>,
  recorder: Recorder,
  rule: AnalyticRule,
): Promise<void> {
  const { sightingsBetween } = await import('../pictures/figures');
  const now = Date.now();
  let last: Sighting | undefined;
  for (let end = now; !last && end > now - LONGEST_AGO; end -= STEP) {
    last = findFor(recorder, rule, (look, kind) => sightingsBetween(look, kind, end - STEP, end)).at(-1);
  }
  noteFinding(site, recorder, rule, last);
}
