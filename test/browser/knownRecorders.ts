import { uniq } from 'es-toolkit';
import * as KZWEB2 from '../../www/scripts/api-v2';
import ArchiveActions from '../../www/scripts/ovra.app.bundle/actions/ArchiveActions';
import ServerActions from '../../www/scripts/ovra.app.bundle/actions/ServerActions';
import ServiceActions from '../../www/scripts/ovra.app.bundle/actions/ServiceActions';
import ServerStore from '../../www/scripts/ovra.app.bundle/stores/ServerStore';
import { ArchiveTargetType } from '../../www/scripts/ovra.app.bundle/types/ArchiveTarget';
import { Camera } from '../../www/scripts/ovra.app.bundle/types/Camera';
import { Permission, type PermissionFlag } from '../../www/scripts/ovra.app.bundle/types/Permission';
import { ServerLoginTypes } from '../../www/scripts/ovra.app.bundle/types/ServerLoginTypes';
import { getServerKey } from '../../www/scripts/ovra.app.bundle/types/StoreUtils';
import { addService } from './addService';
import { answerNeeds } from './answerNeeds';

/** It has told that its clock shows GMT. */
const createRecorder = (service: KZWEB2.Service, id: string) =>
  new KZWEB2.Server(service, `Recorder ${id}`, id, false, `0x${id}`, 0, true);

/** Tells the stores of recorders with the ids 0, 1 and so on, behind a web service that is never asked. */
export function listRecorders(count: number): KZWEB2.Server[] {
  const service = addService('https://gate.example');
  const servers = Array.from({ length: count }, (_, id) => createRecorder(service, `${id}`));
  ServiceActions.fetchServersSuccess(service, servers);
  return servers;
}

/** Tells the stores of a recorder with the cameras 0 to 5 and the audio device 1, without asking anybody. */
export function listRecorder(service: KZWEB2.Service, id = '1') {
  const server = createRecorder(service, id);
  const cameras = Array.from(
    { length: 6 },
    (_, index) => new KZWEB2.Camera(server, index, 0, `Camera ${index}`, false, false, true),
  );
  const audioDevice = new KZWEB2.AudioDevice(server, '1', 'Intercom');
  ServiceActions.fetchServersSuccess(service, [...ServerStore.getServersForService(service), server]);
  ServerActions.fetchCamerasSuccess(server, cameras);
  ServerActions.fetchAudioDevicesSuccess(server, [audioDevice]);
  return { server, audioDevice, camera: (index: number) => new Camera(cameras[index]) };
}

/**
 * The same for a recorder that is connected and allows all of these, with what each takes; or else to watch and to search its
 * cameras.
 */
export function connectRecorder(...flags: readonly PermissionFlag[]) {
  const recorder = listRecorder(addService('http://gate.example'));
  const { live, search } = Permission;
  const granted = flags.length > 0 ? flags : [live.cameras, search.cameras];
  const areas = [live, search].filter((area) => flagsIn(area).some((flag) => granted.includes(flag)));
  const all = uniq([...areas.map(({ base }) => base), ...granted]);
  const group = new KZWEB2.UserGroup('', 0, new KZWEB2.UserGroupPermissions(all));
  recorder.server.setUserGroup(group);
  ServerActions.enableServer(recorder.server);
  ServerActions.performLoginSuccess(recorder.server, ServerLoginTypes.none);
  answerNeeds();
  return recorder;
}

const flagsIn = (area: Record<string, PermissionFlag>) => Object.values(area);

/** Tells the stores that the cloud has a copy of each camera that a recorder has listed. */
export function copyToCloud(server: KZWEB2.Server): void {
  server.macAddress = '00163e200011';
  const search = { enabled: true, address: 'https://cloud.example', username: 'ann', password: '' };
  const type = ArchiveTargetType.cloud;
  const target = { id: 1, serverKey: getServerKey(server), type, enabled: true, config: { search } };
  ArchiveActions.fetchArchiveTargetsSuccess(server, [target]);
}

/** Gives the user these permissions, as a log-in to some recorder does, until all data is reset. */
export function allow(...flags: readonly PermissionFlag[]): void {
  const server = new KZWEB2.Server(new KZWEB2.Service('http://gate.example'), 'Gate', '1', true, '0x1');
  server.setUserGroup(new KZWEB2.UserGroup('', 0, new KZWEB2.UserGroupPermissions(flags)));
  ServerActions.performLoginSuccess(server, ServerLoginTypes.explicit);
}

export function serverNamed(name: string) {
  const server = ServerStore.getServers().find((listed) => listed.name === name);
  if (!server) throw new Error(`There is no ${name}.`);
  return server;
}
