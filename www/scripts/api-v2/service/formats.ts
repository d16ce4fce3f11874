import type { Callback } from '../request/call';
import type { Service } from '../Service';

export class AudioInputFormats {
  constructor(readonly service: Service) {}
  ask(_callback: Callback<[readonly number[]]>): void {
    throw new Error('not built yet');
  }
}

export function getVideoExportFormats(_service: Service, _callback: Callback<[readonly number[]]>): void {
  throw new Error('not built yet');
}
