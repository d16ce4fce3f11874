import { ResponseStatus } from '../ResponseStatus';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
import { enableSystemUtf8, setSystemName } from '../server/systemChanges';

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

  /** Renames the recorder, here as well. `systemName` stays for the caller to set. */
  setSystemName(callback: Callback<[systemName: string]> | undefined, name: string): void {
    setSystemName(this, callback, name);
  }

  /** Has the recorder keep its texts as UTF-8 from now on, for good. `isUtf8` stays for the caller to set. */
  enableSystemUtf8(callback?: Callback): void {
    if (this.isUtf8) callback?.(new ResponseStatus(false, 'UTF-8 is already enabled on this system.'));
    else enableSystemUtf8(this, callback);
  }
}
