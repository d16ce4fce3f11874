import {
  securityIntegrationsAuthType,
  securityIntegrationsDeviceConnectionStatus,
} from '../head/securityIntegrationsTypes';
import type { ItemId } from '../ItemId';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
import { type DeviceCredentials, getSensors, logIn, logOut } from './deviceCalls';
import type { SecurityIntegrationsDeviceSensor } from './SecurityIntegrationsDeviceSensor';

/** An access-control or intrusion panel that a recorder is connected to. */
export class SecurityIntegrationsDevice {
  /** Proves the log-in to the device; null while there is none. */
  token: string | null = null;
  tokenExpiration: Date | null = null;

  /**
   * @param type the device's maker
   * @param user the name under which the recorder logs in to the device
   * @param authType what a log-in of the user needs
   */
  constructor(
    public server: Server,
    public id: ItemId,
    public name = '',
    public host = '',
    public port = 0,
    public type = '',
    public enabled = false,
    public connectionStatus: number = securityIntegrationsDeviceConnectionStatus.uninitialized,
    public firmware = '',
    public serial = '',
    public user = '',
    public authType: number = securityIntegrationsAuthType.userPass,
  ) {}

  /** A copy whose calls go under the present log-ins, whatever becomes of them. */
  snapshot(): SecurityIntegrationsDevice {
    const server = this.server.snapshot();
    return Object.assign(new SecurityIntegrationsDevice(server, this.id), this, { server });
  }

  /** Whether actions may be sent to the device's sensors now. */
  isLoggedIn(): boolean {
    if (this.authType === securityIntegrationsAuthType.none) return true;
    if (this.token === null || !this.tokenExpiration) return false;
    return this.tokenExpiration.getTime() > Date.now();
  }

  /**
   * The sensors as they are now. That needs no log-in to the device.
   *
   * @param timeout milliseconds after which the answer counts as lost; without it, when it would be old news
   */
  getSensors(callback: Callback<[sensors: SecurityIntegrationsDeviceSensor[]]>, timeout?: number): void {
    getSensors(this, callback, timeout);
  }

  /**
   * Logs the user in. The web service keeps one log-in for each session and device.
   *
   * @param callback gets the token, when it expires, and the ids of the sensors on which the user may act
   * @param expiration until when the log-in is to hold, 30 days at most; as the web service likes, when it isn't given
   * @param signal gives the request up. A log-in that is granted later is ended.
   */
  login(
    callback: Callback<[token: string, expiration: Date | null, sensorIds: readonly ItemId[]]> | undefined,
    credentials: DeviceCredentials,
    expiration?: Date | null,
    signal?: AbortSignal,
  ): void {
    logIn(this, callback, credentials, expiration, signal);
  }

  /** @param outlivesPage sends it to its end also when the page goes */
  logout(callback?: Callback, outlivesPage = false): void {
    logOut(this, callback, outlivesPage);
  }
}

/** For a device that wants a user name and a password. */
export class SecurityIntegrationsDeviceCredsTraditional {
  readonly authType = securityIntegrationsAuthType.userPass;

  constructor(
    readonly username: string,
    readonly password?: string,
  ) {}
}

/** For a device that wants an access code. */
export class SecurityIntegrationsDeviceCredsAccessCode {
  readonly authType = securityIntegrationsAuthType.accessCode;

  constructor(readonly accessCode: string) {}
}
