import { randomUUID } from 'node:crypto';
import { accessLevelType, groupPriorityTypes } from '../../www/scripts/api-v2/head/permissionTables';
import { toUtcText } from '../dates';
import { byMethod, type RouteTable, succeed } from '../http';
import { notPermitted, Refusal } from '../Refusal';
import { mayConfigure } from '../rights';
import type { Site } from '../Site';
import type { Recorder, UserGroup } from '../site/records';
import { type Visitor, visitorOf } from '../visitors';

/** What those see who look after a recorder. */
export const administrationRoutes = (site: Site): RouteTable => ({
  serverUsers: (request) => {
    const { recorder } = visitorOf(site, request);
    return succeed({
      users: site.sessions.on(recorder).map(({ username, group, address }) => ({
        username,
        level: group.role,
        address,
        streams: 0,
        audit: false,
        instanceName: '',
      })),
    });
  },

  serverPlugins: (request) => succeed({ plugins: visitorOf(site, request).recorder.system.plugins }),

  systemInfo: (request) => {
    const { name, system } = visitorOf(site, request).recorder;
    return succeed({
      systemName: name,
      utf8Enabled: true,
      serialNumber: system.serial,
      modelNumber: system.model,
      motherboard: system.motherboard,
      bios: system.bios,
      processor: system.processor,
      totalMemory: system.totalMemory,
      os: system.os,
      runningSince: toUtcText(system.runningSince),
    });
  },

  userGroups: (request) => {
    const { recorder } = administratorOf(visitorOf(site, request));
    return succeed({ groups: recorder.userGroups.map((group) => ({ ...group, managed: false })) });
  },

  users: byMethod({
    GET: (request) => {
      const { recorder } = administratorOf(visitorOf(site, request));
      return succeed({
        users: recorder.users.map(({ name, groupName, accountType }) => ({
          name,
          groupName,
          accountType,
          isOrphaned: false,
          managed: false,
        })),
      });
    },
    POST: (request) => {
      const { recorder } = administratorOf(visitorOf(site, request));
      addUser(recorder, request.data);
      return succeed();
    },
  }),
});

function administratorOf(visitor: Visitor): Visitor {
  if (!mayConfigure(visitor.group, 'userAdmin')) throw notPermitted();
  return visitor;
}

function addUser(recorder: Recorder, data: URLSearchParams): void {
  const name = data.get('name');
  if (!name) throw new Refusal('A user needs a name');
  if (recorder.users.some((user) => user.name === name)) {
    throw new Refusal('There is a user of this name already');
  }
  const group = readGroup(data);
  if (!recorder.userGroups.some((known) => known.name === group.name)) recorder.userGroups.push(group);
  recorder.users.push({
    name,
    password: data.get('password') ?? '',
    groupName: group.name,
    accountType: Number(data.get('accountType')),
  });
  recorder.lastChange = new Date();
}

function readGroup(data: URLSearchParams): UserGroup {
  const number = (name: string) => Number(data.get(name));
  const ids = (name: string) => (data.get(name) || undefined)?.split(',').map(Number) ?? [];
  const priority = (kind: number, name: string) =>
    data.has(name) ? [{ priority: kind, value: number(name) }] : [];
  const role = number('role');
  return {
    name: data.get('grpName') ?? '',
    role,
    guid: role === accessLevelType.none ? data.get('guid') || randomUUID() : null,
    permissions: {
      user: number('grpUserPermission'),
      admin: number('grpAdminPermission'),
      group: number('grpGroupPermission'),
    },
    priorities: [
      ...priority(groupPriorityTypes.ptz, 'grpPtzPriority'),
      ...priority(groupPriorityTypes.twoWayAudio, 'grpAudioPriority'),
      ...priority(groupPriorityTypes.client, 'grpRemotePriority'),
    ],
    cameras: ids('grpCameras'),
    audios: ids('grpAudios'),
    serials: ids('grpSerials'),
    softTriggers: ids('grpSoftTriggers'),
  };
}
