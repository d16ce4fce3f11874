import { connectionProtocols } from '../head/deviceTypes';

/** A kind of device that a recorder supports, and what a new one of it usually has. */
export class DeviceTypeInfo {
  /**
   * @param port 0 for devices that have none
   * @param connectionProtocol one of `connectionProtocols`
   * @param supportedProtocols those of `connectionProtocols` that can be chosen
   */
  constructor(
    readonly name = '',
    readonly username = '',
    readonly password = '',
    readonly port = 0,
    readonly connectionProtocol: number = connectionProtocols.none,
    readonly supportedProtocols: readonly number[] = [connectionProtocols.none],
  ) {}
}
