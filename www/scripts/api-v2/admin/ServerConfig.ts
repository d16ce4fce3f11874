import type { Callback } from '../request/call';
import type { Server } from '../Server';
import type { ArchiveTarget } from './ArchiveTarget';
import { administer, askLate, runLate } from './administer';
import type { DeviceConfig } from './DeviceConfig';
import type { DeviceTypeInfo } from './DeviceTypeInfo';

const loadDeviceCalls = () => import('../server/deviceConfigurations');

/** Access to the devices and archives that a recorder has configured. */
export class ServerConfig {
  constructor(readonly server: Server) {}

  /** The devices that the recorder has its cameras from. */
  getDevicesConfiguration(callback: Callback<[devices: DeviceConfig[], server: Server]>): void {
    // Not every start asks for them, and one that does needs nothing else of the administration.
    runLate(callback, loadDeviceCalls, (calls) => calls.getDevicesConfiguration(this.server, callback));
  }

  /** The kinds of devices that the recorder supports. */
  getDeviceTypes(callback: Callback<[types: DeviceTypeInfo[]]>): void {
    administer(callback, (calls) => calls.getDeviceTypes(this.server, callback));
  }

  /** Has the recorder connect to one more device, which it will list under an id and a name of its own. */
  addDevice(callback: Callback, device: DeviceConfig, password?: string): void {
    administer(callback, (calls) => calls.addDevice(this.server, callback, device, password));
  }

  /** The places to which the recorder copies its video. Web services before 9.7 don't tell. */
  getArchiveTargets(callback: Callback<[targets: ArchiveTarget[]]>): void {
    askLate(callback, (lists) => lists.getArchiveTargets(this.server, callback));
  }
}
