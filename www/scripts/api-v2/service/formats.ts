import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { type Callback, call, listOf } from '../request/call';
import type { Service } from '../Service';

/** The audio formats that a web service takes. They are kept once it named some. */
export class AudioInputFormats {
  #formats: readonly number[] = [];

  constructor(readonly service: Service) {}

  ask(callback: Callback<[formats: readonly number[]]>): void {
    if (this.#formats.length > 0) {
      callback(new ResponseStatus(true), this.#formats);
      return;
    }
    const read = ({ formats }: { formats?: number[] }): [readonly number[]] => {
      this.#formats = listOf(formats);
      return [this.#formats];
    };
    call(this.service, { path: urls.audio }, callback, read);
  }
}

export function getVideoExportFormats(
  service: Service,
  callback: Callback<[formats: readonly number[]]>,
): void {
  const request = { path: urls.videoexport, data: { output: 'json' } };
  const read = ({ formatTypes }: { formatTypes?: number[] }): [readonly number[]] => [listOf(formatTypes)];
  call(service, request, callback, read);
}
