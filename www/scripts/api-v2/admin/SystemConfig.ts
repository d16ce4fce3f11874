import type { Server } from '../Server';

/** What a recorder's machine consists of. */
export class SystemHardwareInfo {
  /**
   * @param totalMemory in bytes, in the form that the recorder sends
   * @param runningSince in the form that the recorder sends
   */
  constructor(
    readonly serialNumber = '',
    readonly modelNumber = '',
    readonly motherboard = '',
    readonly bios = '',
    readonly processor = '',
    readonly totalMemory: string | number = '',
    readonly os = '',
    readonly runningSince: string | number | null = null,
  ) {}
}

/** A recorder's name and machine. */
export class SystemConfig {
  /** @param isUtf8 whether the recorder keeps its texts as UTF-8 */
  constructor(
    public server: Server | null = null,
    public systemName = '',
    public hardwareInfo: SystemHardwareInfo | null = null,
    public isUtf8 = false,
  ) {}
}
