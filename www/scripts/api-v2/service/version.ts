import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { ajax } from '../request/ajax';
import { type Callback, getRefusal } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import { bareWord, parseJson } from '../request/replyText';
import type { Service } from '../Service';
import { ServiceVersion } from './ServiceVersion';

type VersionCallback = Callback<[text: string, version: ServiceVersion, available: ServiceVersion]>;

type VersionReply = { version?: unknown; availableVersion?: unknown };

/** What a web service counts as that is too old to tell its version. */
export const FIRST_VERSION = '2.0.0.0';

/** The first version that answers cross-origin requests. */
const corsVersion = new ServiceVersion(7, 6, 0);

/** What is known of the version of one web service. Once known, it is not asked again. */
export class VersionQuery {
  #known: { version: ServiceVersion; available: ServiceVersion } | undefined;
  #isRequested = false;

  constructor(readonly service: Service) {}

  /** Nothing as long as nobody has asked. */
  get known(): ServiceVersion | undefined {
    return this.#known?.version;
  }

  ask(callback: VersionCallback): void {
    if (this.#known) {
      this.#report(callback);
      return;
    }
    this.#isRequested = true;
    // While the version is unknown, every cross-site request is script-wrapped.
    const isScript = this.service.isXss();
    ajax(
      {
        url: this.service.url() + urls.version,
        data: { output: 'json' },
        dataType: 'text',
        rank: 'load',
        isQuestion: true,
        success: (reply) => this.#take(readVersion(reply), callback),
        error: ({ status, statusText }) => {
          // Web services without the question either refuse it or, as a script, never answer.
          const isOld = status === 404 || (isScript && statusText === 'timeout');
          if (isOld) this.#take({ version: FIRST_VERSION }, callback);
          else callback(new ResponseStatus(false, GENERAL_ERROR));
        },
      },
      this.service,
    );
  }

  keep(version: ServiceVersion, available: ServiceVersion): void {
    this.#known = { version, available };
  }

  /** False while the version is unknown; the first question has it asked. */
  supportsCors(): boolean {
    if (this.#known) return !this.#known.version.lessThan(corsVersion);
    if (!this.#isRequested) this.ask(() => {});
    return false;
  }

  #take(reply: VersionReply, callback: VersionCallback): void {
    const refusal = getRefusal(reply, 'version');
    if (refusal) {
      callback(new ResponseStatus(false, refusal));
      return;
    }
    const version = toVersion(reply.version);
    this.#known = version && {
      version,
      available: toVersion(reply.availableVersion) ?? new ServiceVersion(),
    };
    this.#report(callback);
  }

  #report(callback: VersionCallback): void {
    if (!this.#known) {
      callback(new ResponseStatus(false, 'An error occurred processing the version.'));
      return;
    }
    const { version, available } = this.#known;
    callback(new ResponseStatus(true), version.toString(), version, available);
  }
}

/** Older web services answer with the bare version. */
function readVersion(reply: unknown): VersionReply {
  const content = typeof reply === 'string' ? (parseJson(reply) ?? bareWord(reply)) : reply;
  return typeof content === 'object' && content !== null ? content : { version: content };
}

function toVersion(text: unknown): ServiceVersion | undefined {
  const version = new ServiceVersion();
  return typeof text === 'string' && version.populateFromString(text) ? version : undefined;
}
