import { EventMonitorLinkTargetTypes } from '../../www/scripts/api-v2/head/eventTypes';
import type { Recorder } from './records';

/** Reads as it stands here wherever a name is text, and as something else wherever it has become markup. */
export const MARKUP = ` & <b title="it's">`;

const mark = (text: string) => text && text + MARKUP;

const markEach = (way: readonly string[]): string[] => way.map(mark);

/** Puts markup into every name and description of what a recorder holds, and into all that refers to them by name. */
export function addMarkup(recorder: Recorder): void {
  const { cameras, audioDevices, triggers, views, tours, maps, groups, cases, bookmarks, profiles } =
    recorder;
  const { securityDevices, analyticRules } = recorder;
  const devices = [...cameras, ...audioDevices, ...triggers, ...securityDevices, ...analyticRules];
  const arrangements = [...views, ...tours, ...maps, ...groups, ...cases, ...bookmarks, ...profiles];
  const sensors = securityDevices.flatMap((device) => device.sensors);
  const named: { name: string; description?: string }[] = [recorder, ...devices, ...sensors, ...arrangements];
  for (const one of named) {
    one.name = mark(one.name);
    if (one.description) one.description = mark(one.description);
  }
  for (const camera of cameras) {
    camera.presets = camera.presets?.map((preset) => ({ ...preset, name: mark(preset.name) }));
  }
  for (const group of recorder.userGroups.filter(({ guid }) => guid !== null)) {
    for (const user of recorder.users) if (user.groupName === group.name) user.groupName = mark(group.name);
    group.name = mark(group.name);
  }
  for (const arrangement of [...views, ...tours]) arrangement.folder = markEach(arrangement.folder);
  for (const step of tours.flatMap(({ steps }) => steps))
    step.view = markEach(step.view.split('\n')).join('\n');
  const { View, Tour } = EventMonitorLinkTargetTypes;
  for (const { target } of profiles.flatMap(({ events }) => events)) {
    if (target?.type !== View && target?.type !== Tour) continue;
    target.value = mark(target.value);
    target.folders = markEach(target.folders);
  }
}
