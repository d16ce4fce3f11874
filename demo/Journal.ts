/*
 * Takes a snapshot of the recorders' settings before and after the work of a request, and appends
 * the differences to one growing list. Each snapshot copies the settings into new field objects,
 * so a change made in place still shows. Entries are paired by key rather than by id, since an id
 * can itself be what changes. The work must be done when it returns, as the second snapshot
 * follows directly.
 */
import { isEqual, pickBy } from 'es-toolkit';
import { urls } from '../www/scripts/api-v2/head/urls';
import type { DemoRequest } from './http';
import { devicesOf } from './ipDevices';
import { defaultOsd } from './site/cameraSettings';
import type { Recorder } from './site/records';
import type { Change } from './steering';

/** Whatever changes the settings of a recorder is asked at one of these. */
const PATHS: readonly string[] = [urls.systemInfo, urls.devices, urls.camera, urls.users];

type Thing = { named: Pick<Change, 'recorder' | 'kind' | 'id'>; fields: Change['fields'] };

/** By something that stays the same through every change. */
type Things = ReadonlyMap<unknown, Thing>;

/** What clients have changed on the recorders. It compares before with after, and so misses no side effect. */
export class Journal {
  readonly changes: Change[] = [];

  constructor(private readonly listRecorders: () => readonly Recorder[]) {}

  /** Lets a request do its work at once, and notes what is different then. */
  follow<Reply>({ method, path }: DemoRequest, work: () => Reply): Reply {
    if (method === 'GET' || !PATHS.includes(path)) return work();
    const recorders = this.listRecorders();
    const before = new Map(recorders.flatMap(thingsOf));
    // If this throws, the error passes on and nothing is noted.
    const reply = work();
    this.#note(before, new Map(recorders.flatMap(thingsOf)));
    return reply;
  }

  #note(before: Things, after: Things): void {
    const time = Date.now();
    for (const [key, { named, fields }] of after) {
      const earlier = before.get(key);
      const changed = pickBy(fields, (value, name) => !isEqual(value, earlier?.fields[name]));
      // A change is filed under the id from before it: a user "anna" renamed to "eva" gives the id
      // "anna" with the fields `{ name: 'eva' }`.
      if (!earlier) this.changes.push({ ...named, done: 'added', fields, time });
      else if (Object.keys(changed).length > 0)
        this.changes.push({ ...earlier.named, done: 'changed', fields: changed, time });
    }
    for (const [key, { named }] of before) {
      // Cameras come and go with their devices.
      if (!after.has(key) && named.kind !== 'camera')
        this.changes.push({ ...named, done: 'deleted', fields: {}, time });
    }
  }
}

function thingsOf(recorder: Recorder): [key: unknown, thing: Thing][] {
  const { name, system, cameras, userGroups, users } = recorder;
  const thing = (kind: Change['kind'], id: string | number, fields: Thing['fields']): Thing => ({
    named: { recorder: recorder.id, kind, id: `${id}` },
    fields,
  });
  // Users point to their group by its guid, so that renaming a group isn't noted as a change of
  // its members too; without a guid, the name stands in.
  const guidOf = (group: string) => userGroups.find((listed) => listed.name === group)?.guid ?? group;
  // A group's key is text, so a new object with the same guid is still the same group. Without a
  // guid, a renamed group counts as one added and one deleted.
  return [
    [recorder, thing('system', recorder.id, { name, isUtf8: system.isUtf8 })],
    ...devicesOf(recorder).map((device): [unknown, Thing] => {
      const { id, type, host, port, user, connectionProtocol, enabled, password } = device;
      return [device, thing('device', id, { type, host, port, user, connectionProtocol, enabled, password })];
    }),
    ...cameras.map((camera): [unknown, Thing] => [
      camera,
      thing('camera', camera.id, { name: camera.name, ...(camera.osd ?? defaultOsd) }),
    ]),
    ...userGroups.map(({ guid, ...group }): [unknown, Thing] => [
      `${recorder.id} ${guid ?? group.name}`,
      thing('group', group.name, group),
    ]),
    ...users.map((user): [unknown, Thing] => {
      const { password, groupName, accountType } = user;
      return [
        user,
        thing('user', user.name, { name: user.name, password, accountType, group: guidOf(groupName) }),
      ];
    }),
  ];
}
