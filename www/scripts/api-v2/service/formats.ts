/*
 * Asks a web service for the audio formats it streams and the video formats it exports. Both read
 * a list of texts from the reply, but `AudioInputFormats` keeps its list per instance, while the
 * export formats are requested on each call.
 */
import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { ask, type Callback } from '../request/call';
import { readList, type Sent, textOf } from '../request/reading';
import type { Service } from '../Service';

/** The forms in which a web service streams sound. They are kept once it named some. */
export class AudioInputFormats {
  /**
   * Empty means not known yet, so an empty reply is not kept as an answer and the next call asks
   * again.
   */
  #formats: readonly string[] = [];

  constructor(readonly service: Service) {}

  ask(callback: Callback<[formats: readonly string[]]>): void {
    if (this.#formats.length > 0) {
      // Runs the callback at once, before `ask` returns, unlike an answer that has to come over
      // the network.
      callback(new ResponseStatus(true), this.#formats);
      return;
    }
    const read = (reply: Sent): [readonly string[]] => {
      this.#formats = readList(reply, 'formats', textOf);
      return [this.#formats];
    };
    ask(this.service, { path: urls.audio }, callback, read, { required: ['formats'] });
  }
}

export function getVideoExportFormats(
  service: Service,
  callback: Callback<[formats: readonly string[]]>,
): void {
  const request = { path: urls.videoexport, data: { output: 'json' } };
  const read = (reply: Sent): [readonly string[]] => [readList(reply, 'formatTypes', textOf)];
  ask(service, request, callback, read, { required: ['formatTypes'] });
}
