/*
 * Reports the present state of cameras, triggers and maps, the events of a recorder, and its
 * analytic rules. `watch` yields a visitor's conditions as maps by id, from which `pick` takes the
 * items asked for and `idsOf` the ids for which something holds. The conditions are read anew for
 * each request, while stored events and rules come from the recorder.
 */
import { analyticRuleSourceType, EventItemType, EventType } from '../../www/scripts/api-v2/head/eventTypes';
import { serverStatus, triggerState } from '../../www/scripts/api-v2/head/states';
import { type Conditions, watch } from '../conditions';
import { toUtcText } from '../dates';
import { findView } from '../digitalViews';
import { findDevice } from '../findInputs';
import { type RouteTable, succeed, withoutEmpty } from '../http';
import { hasCamera } from '../rights';
import type { Site } from '../Site';
import type { RecorderEvent } from '../site/incidents';
import { type Visitor, visitorOf, visitorsOf } from '../visitors';

/** What goes on right now: the items that are asked for, and all recorders in short. */
export const statusRoutes = (site: Site): RouteTable => ({
  status: async (request) => {
    const visitors = visitorsOf(site, request);
    // Comes before the watching, so an unknown id ends the request early. Only the first visitor's
    // items are checked, as only that visitor's are picked below.
    refuseUnknown(visitors[0], request.data);
    // The results keep the order of `visitors`, which lets the index below match each summary to
    // its session.
    const conditions = await Promise.all(visitors.map(watch));
    const [first] = conditions;
    const asked = (kind: string) => request.data.getAll(kind);
    return succeed({
      camera: pick(first?.cameras, asked('camera').map(Number)),
      trigger: pick(first?.triggers, asked('trigger').map(Number)),
      map: pick(first?.maps, asked('map')),
      statuses: conditions.map((condition, index) => ({
        sessionId: visitors[index]?.s,
        ...summarise(condition),
      })),
    });
  },

  events: async (request) => {
    const visitor = visitorOf(site, request);
    const { cameras } = await watch(visitor);
    // Motion isn't stored as an event here: it is made up for the moment of the request. A camera
    // that keeps moving therefore appears in every answer, with a new time.
    const moving = idsOf(cameras, ({ motion }) => motion).map(
      (id): RecorderEvent => ({
        event: EventType.videoMotion,
        time: new Date(),
        device: id,
        extra: { item: id, type: EventItemType.camera },
      }),
    );
    const wanted = request.data.getAll('filter');
    // Stored events and motion pass the same test: the visitor must have the camera, and without
    // any filter all kinds are let through. Kinds are compared as text, as the parameters are.
    const events = [...visitor.recorder.events, ...moving].filter(
      ({ event, device }) =>
        hasCamera(visitor.group, device) && (!wanted.length || wanted.includes(`${event}`)),
    );
    const described = events.map(({ event, time, device, extra }) => ({
      event,
      time: toUtcText(time),
      device: `${device}`,
      ...(extra && { extra: { item: `${extra.item}`, type: extra.type } }),
    }));
    return succeed(withoutEmpty({ events: described }));
  },

  analyticRules: (request) => {
    const { recorder, group } = visitorOf(site, request);
    const rules = recorder.analyticRules.filter(({ camera }) => hasCamera(group, camera));
    // A rule with a microphone has that as its source, and otherwise its camera. Microphone 0
    // would count as one, since only a missing value falls back to the camera.
    return succeed({
      rules: rules.map(({ id, name, camera, microphone, color, metadata }) => ({
        ruleId: id,
        deviceId: camera,
        name,
        sourceType: analyticRuleSourceType[microphone === undefined ? 'camera' : 'audio'],
        sourceId: { id: `${microphone ?? camera}` },
        metadataEnabled: metadata.length > 0,
        osdInfo: { bgColor: '#000000', bgOpacity: 0.5, borderColor: color, borderOpacity: 1 },
        ...withoutEmpty({ metadataTemplates: metadata.map(({ key, valueType }) => ({ key, valueType })) }),
      })),
    });
  },
});

/** One that the recorder doesn't have refuses all of them. What the visitor has no right to is only left out. */
function refuseUnknown(visitor: Visitor | undefined, data: URLSearchParams): void {
  // Without a visitor there is no recorder to check the ids against.
  if (!visitor) return;
  const { cameras, triggers } = visitor.recorder;
  // An id may name a view as well as a camera, so views are tried first. `findDevice` is called
  // for its refusal alone, and its result is dropped.
  for (const id of data.getAll('camera')) if (!findView(visitor, id)) findDevice(cameras, id);
  for (const id of data.getAll('trigger')) findDevice(triggers, id);
}

/**
 * Keeps the order of the ids asked for, and answers an id twice if it is asked twice. Ids without
 * a condition are left out.
 */
const pick = <Id, Condition>(conditions: ReadonlyMap<Id, Condition> | undefined, ids: readonly Id[]) =>
  ids.flatMap((id) => {
    const status = conditions?.get(id);
    return status ? [{ id, status }] : [];
  });

/**
 * An alarm outranks motion: with trigger 3 on and camera 1 moving, both lists are filled but the
 * server status is that of the alarm. A lost camera is listed without changing that status.
 */
function summarise({ cameras, triggers }: Conditions) {
  const motion = idsOf(cameras, (camera) => camera.motion);
  const alarm = idsOf(triggers, ({ state }) => state === triggerState.on);
  const { normal, alarm: inAlarm, motion: inMotion } = serverStatus;
  return {
    loss: idsOf(cameras, ({ loss }) => loss),
    motion,
    alarm,
    serverStatus: alarm.length ? inAlarm : motion.length ? inMotion : normal,
  };
}

/**
 * The ids come in the order of the map, and an empty map gives an empty list.
 */
const idsOf = <Condition>(conditions: ReadonlyMap<number, Condition>, holds: (one: Condition) => boolean) =>
  [...conditions].flatMap(([id, condition]) => (holds(condition) ? [id] : []));
