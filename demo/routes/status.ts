import { type Conditions, watch } from '../conditions';
import { toUtcText } from '../dates';
import { type RouteTable, succeed } from '../http';
import { hasCamera } from '../rights';
import type { Site } from '../Site';
import { eventItemTypes, eventTypes, type RecorderEvent } from '../site/incidents';
import { visitorOf, visitorsOf } from '../visitors';

const recorderStates = { normal: 0, alarm: 1, motion: 2 } as const;

/** What goes on right now: the items that are asked for, and all recorders in short. */
export const statusRoutes = (site: Site): RouteTable => ({
  status: async (request) => {
    const visitors = visitorsOf(site, request);
    const conditions = await Promise.all(visitors.map(watch));
    const pick = (kind: string, from: keyof Conditions) =>
      request.data.getAll(kind).flatMap((text) => {
        const id = Number(text);
        const status = conditions[0]?.[from].get(id);
        return status ? [{ id, status }] : [];
      });
    return succeed({
      camera: pick('camera', 'cameras'),
      trigger: pick('trigger', 'triggers'),
      map: pick('map', 'maps'),
      statuses: conditions.map((condition, index) => ({
        sessionId: visitors[index]?.s,
        ...summarise(condition),
      })),
    });
  },

  events: async (request) => {
    const visitor = visitorOf(site, request);
    const { cameras } = await watch(visitor);
    const moving = idsOf(cameras, ({ motion }) => motion).map(
      (id): RecorderEvent => ({
        event: eventTypes.videoMotion,
        time: new Date(),
        device: id,
        extra: { item: id, type: eventItemTypes.camera },
      }),
    );
    const wanted = request.data.getAll('filter');
    const events = [...visitor.recorder.events, ...moving].filter(
      ({ event, device }) =>
        hasCamera(visitor.group, device) && (!wanted.length || wanted.includes(`${event}`)),
    );
    return succeed({
      events: events.map(({ event, time, device, extra }) => ({
        event,
        time: toUtcText(time),
        device: `${device}`,
        ...(extra && { extra: { item: `${extra.item}`, type: extra.type } }),
      })),
    });
  },

  analyticRules: (request) => {
    const { recorder, group } = visitorOf(site, request);
    const rules = recorder.analyticRules.filter(({ camera }) => hasCamera(group, camera));
    return succeed({
      rules: rules.map(({ id, name, camera, color, metadata }) => ({
        ruleId: id,
        deviceId: camera,
        name,
        sourceType: 1,
        sourceId: { id: `${camera}` },
        metadataEnabled: metadata.length > 0,
        osdInfo: { bgColor: '#000000', bgOpacity: 0.5, borderColor: color, borderOpacity: 1 },
        metadataTemplates: metadata,
      })),
    });
  },
});

function summarise({ cameras, triggers }: Conditions) {
  const motion = idsOf(cameras, (camera) => camera.motion);
  const alarm = idsOf(triggers, ({ state }) => state === 1);
  const serverStatus = alarm.length
    ? recorderStates.alarm
    : motion.length
      ? recorderStates.motion
      : recorderStates.normal;
  return { loss: idsOf(cameras, ({ loss }) => loss), motion, alarm, serverStatus };
}

const idsOf = <Condition>(conditions: ReadonlyMap<number, Condition>, holds: (one: Condition) => boolean) =>
  [...conditions].flatMap(([id, condition]) => (holds(condition) ? [id] : []));
