import type { Server } from '../Server';

/** What a recorder can do with serial text. */
export class ServerSerialFunctionality {
  /** @param sotMarkers markers that start a transmission */
  constructor(
    readonly advancedLineEnding = false,
    readonly sotMarkers = false,
    readonly xmlFormatting = false,
    readonly replace = false,
    readonly rules = false,
  ) {}
}

/** The serial devices that a recorder can have. */
export class ServerSerialSupport {
  /**
   * @param uses the supported `SerialPortUses`
   * @param ipTypes the supported `SerialIpTypes`
   */
  constructor(
    readonly server: Server,
    readonly supports: ServerSerialFunctionality,
    readonly numUart = 0,
    readonly numIp = 0,
    readonly uses: readonly number[] = [],
    readonly ipTypes: readonly number[] = [],
  ) {}
}
