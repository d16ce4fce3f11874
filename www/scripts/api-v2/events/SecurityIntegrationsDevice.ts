import {
  securityIntegrationsAuthType,
  securityIntegrationsDeviceConnectionStatus,
} from '../head/securityIntegrationsTypes';
import type { ItemId } from '../ItemId';
import type { Server } from '../Server';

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

  /** Whether actions may be sent to the device's sensors now. */
  isLoggedIn(): boolean {
    if (this.authType === securityIntegrationsAuthType.none) return true;
    if (this.token === null || !this.tokenExpiration) return false;
    return this.tokenExpiration.getTime() > Date.now();
  }
}
