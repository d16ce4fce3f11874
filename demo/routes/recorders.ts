import { serverManagementFeatures } from '../../www/scripts/api-v2/head/permissionTables';
import { type RouteTable, succeed, withoutEmpty } from '../http';
import { permissionFlags } from '../permissionFlags';
import type { Site } from '../Site';
import type { Recorder, UserGroup } from '../site/records';
import { asStored } from '../storing';

/** The recorders behind the web service, for those who haven't logged in to one yet. */
export const recorderRoutes = (site: Site): RouteTable => ({
  getServerList: () => {
    const list = site.recorders.map(asStored).map((recorder) => ({
      id: `${recorder.id}`, // the older client library takes a number for a session, and writes it in hexadecimal
      login: recorder.needsLogin,
      canAutoLogin: recorder.storedUser !== undefined,
      managedFeatures: recorder.hasManagedUsers ? [serverManagementFeatures.users] : [],
      ...describeRecorder(recorder, recorder.passthrough),
    }));
    return asOlderText(site, { success: true, CSRF: true, ...withoutEmpty({ list }) });
  },
});

/** What the recorder list and a log-in both tell of a recorder. */
export const describeRecorder = (recorder: Recorder, group: UserGroup) => ({
  name: recorder.name,
  address: recorder.address,
  port: recorder.port,
  model: recorder.system.model,
  serial: recorder.system.serial,
  version: recorder.system.version,
  daysRecordedVideo: recorder.daysRecorded,
  licenseInfo: { macAddress: recorder.macAddress },
  ...describePermissions(recorder, group),
});

function describePermissions({ reports }: Recorder, group: UserGroup): object {
  if (reports === 'nothing') return {};
  return reports === 'flags' ? permissionFlags(group) : { group };
}

/** The first web services sent their lists as JSON, but called it text. */
export const asOlderText = (site: Site, body: object) =>
  site.isBefore('3') ? { body: JSON.stringify(body) } : succeed(body);
