import { connectionProtocols, videoStandards } from '../head/deviceTypes';
import { type Callback, requireCallback } from '../request/call';
import type { Server } from '../Server';
import { deleteDevice, updateDevice } from '../server/deviceChanges';

/** One camera of a device. */
export class DeviceConfigCameraInfo {
  /** @param parentId the device's primary camera, which names itself */
  constructor(
    readonly id = '',
    readonly parentId = '',
    readonly name = '',
    readonly isPrimary = false,
  ) {}
}

/** A camera, or several in one housing, as a recorder reaches it over the network. It never holds a password. */
export class DeviceConfig {
  enabled: boolean;

  /**
   * @param port 0 for a device that has none; the recorder takes an empty text for that as well
   * @param type the name of a device type that the recorder supports
   * @param enabled whether the recorder uses the device
   * @param connectionStatus whether the recorder is connected to it
   * @param username the name under which the recorder logs in to it
   * @param videoStandard one of `videoStandards`
   * @param connectionProtocol one of `connectionProtocols`
   */
  constructor(
    public id = 0,
    public name = '',
    public hostName = '',
    public port: number | '' = 0,
    public type = '',
    public model = '',
    public macAddress = '',
    public firmware = '',
    enabled: unknown = false,
    public connectionStatus = false,
    public cameraInfo: readonly DeviceConfigCameraInfo[] = [],
    public username = '',
    public server: Server | null = null,
    public serial = '',
    public videoStandard: number = videoStandards.none,
    public connectionProtocol: number = connectionProtocols.none,
  ) {
    this.enabled = Boolean(enabled); // recorders send 0 and 1 as well
  }

  /**
   * Has the recorder take over what was changed here. Name and type of a device never change.
   * @param password leaves the old one when it is absent
   */
  updateDevice(callback: Callback, password?: string): void {
    requireCallback(callback);
    updateDevice(this, callback, password);
  }

  /** Takes the device and its cameras off the recorder, whose recordings of them can't be searched any more. */
  deleteDevice(callback: Callback): void {
    requireCallback(callback);
    deleteDevice(this, callback);
  }
}
