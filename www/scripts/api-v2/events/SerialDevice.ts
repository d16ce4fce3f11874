import {
  SerialDeviceTypes,
  SerialIpTypes,
  SerialPortFlowControl,
  SerialPortParity,
  SerialPortUses,
} from '../head/serialTypes';
import type { ItemId } from '../ItemId';
import type { Server } from '../Server';

/** How a recorder reaches a device on one of its own serial ports. */
export class UartSerialDeviceConnectionInfo {
  constructor(
    readonly port: string,
    readonly baudRate = 4800,
    readonly dataBits = 8,
    readonly stopBits = 1,
    readonly parity: number = SerialPortParity.None,
    readonly flowControl: number = SerialPortFlowControl.None,
  ) {}
}

/** How a recorder reaches a serial device over the network. */
export class IpSerialDeviceConnectionInfo {
  constructor(
    readonly address: string,
    readonly type: number = SerialIpTypes.TCP,
    readonly ipPort = 0,
    readonly remotePort = 0,
  ) {}
}

/** Where a line of text ends. */
export class SerialDeviceLineInfo {
  /** @param timeout seconds of silence after which a line counts as ended */
  constructor(
    readonly maxLineLength = 80,
    readonly lineEnding = '',
    readonly timeout = 0,
  ) {}
}

/** A source of text lines, such as a till, that a recorder keeps beside the video. */
export class SerialDevice {
  /** @param profile the id of the serial profile that is applied to the text */
  constructor(
    readonly server: Server,
    readonly id: ItemId,
    readonly name: string,
    readonly connectionInfo: UartSerialDeviceConnectionInfo | IpSerialDeviceConnectionInfo,
    readonly lineInfo: SerialDeviceLineInfo,
    readonly use: number = SerialPortUses.Unused,
    readonly type: number = SerialDeviceTypes.Unknown,
    readonly profile: ItemId | null = null,
  ) {}
}
