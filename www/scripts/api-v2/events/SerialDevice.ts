import { administer } from '../admin/administer';
import {
  SerialDeviceTypes,
  SerialIpTypes,
  SerialPortFlowControl,
  SerialPortParity,
  SerialPortUses,
} from '../head/serialTypes';
import type { ItemId } from '../ItemId';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
import type { SerialStoredData } from './serialRecords';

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
  /** By what the web service knows this reader of the live text. */
  #streamId: ItemId | undefined;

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

  /**
   * The lines that have come since the last call.
   * @param streamId makes this the reader of that name, from now on; otherwise the web service names it
   */
  getData(callback: Callback<[lines: readonly string[]]>, streamId?: ItemId | null): void {
    this.#streamId = streamId ?? this.#streamId;
    administer(callback, (calls) =>
      calls.getSerialData(
        this,
        (status, lines, given) => {
          this.#streamId ??= given;
          if (status.success) callback(status, lines);
          else callback(status);
        },
        this.#streamId,
      ),
    );
  }

  /**
   * The text of a search that has this device among its inputs.
   * @param callback also gets whether that is all: if not, ask again
   */
  getStoredData(
    callback: Callback<[stored: SerialStoredData[], isComplete: boolean]>,
    searchId: string,
  ): void {
    administer(callback, (calls) => calls.getStoredSerialData(this, callback, searchId));
  }
}
