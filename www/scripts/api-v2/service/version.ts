import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { type Callback, getRefusal } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import { sendHttp } from '../request/http';
import { type FailedRequest, type Request, withoutReply } from '../request/Request';
import { bareWord, parseJson } from '../request/replyText';
import { sendScript, updateRequestForXss } from '../request/script';
import type { Service } from '../Service';
import { ServiceVersion } from './ServiceVersion';

type VersionCallback = Callback<[text: string, version: ServiceVersion, available: ServiceVersion]>;
type Report = Parameters<VersionCallback>;

type VersionReply = { version?: unknown; availableVersion?: unknown };

/** What a web service counts as that is too old to tell its version. */
export const FIRST_VERSION = '2.0.0.0';

/** The first version that answers cross-origin requests. */
const corsVersion = new ServiceVersion(7, 6, 0);

/** What one web service has told of its version. */
export class VersionQuery {
  #known: Told | undefined;
  /** What it counts as while it has told nothing. */
  #presumed: Told | undefined;
  /** What is under way, for all who ask meanwhile. */
  #question: Promise<Report> | undefined;
  #isRequested = false;

  /** Nothing until the web service has told it. */
  get known(): ServiceVersion | undefined {
    return this.#known?.version;
  }

  /** @param service the record that has the web service's address by now */
  ask(service: Service, callback: VersionCallback): void {
    if (this.#known) callback(...reportOf(this.#known));
    else this.#askAnew(service, callback);
  }

  /** For commands, which can't wait: what was presumed last does for them, and is renewed meanwhile. */
  askAtOnce(service: Service, callback: VersionCallback): void {
    const presumed = this.#known ? undefined : this.#presumed;
    if (presumed) callback(...reportOf(presumed)); // first, since the page may be going
    this.ask(service, presumed ? () => {} : callback);
  }

  /**
   * Asks again where cross-origin requests are not known to be answered: a secret would stand in an address then, and the web
   * service may have been updated.
   */
  confirm(service: Service, callback: VersionCallback): void {
    if (this.#allowsCors()) callback(...reportOf(this.#known));
    else this.#askAnew(service, callback);
  }

  keep(version: ServiceVersion, available: ServiceVersion): void {
    this.#known = { version, available };
  }

  /** False while the version is unknown; the first question has it asked. */
  supportsCors(service: Service): boolean {
    if (!this.#known && !this.#isRequested) this.#askAnew(service, () => {});
    return this.#allowsCors();
  }

  #allowsCors = () => this.#known?.version.lessThan(corsVersion) === false;

  #askAnew(service: Service, callback: VersionCallback): void {
    this.#isRequested = true;
    this.#question ??= fetchVersion(service)
      .then((answer) => this.#take(answer))
      .finally(() => {
        this.#question = undefined;
      });
    void this.#question.then((report) => callback(...report));
  }

  #take(answer: Answer): Report {
    if (!('reply' in answer)) return [new ResponseStatus(false, GENERAL_ERROR)];
    const reply = readVersion(answer.reply);
    const refusal = getRefusal(reply, 'version');
    if (refusal) return [new ResponseStatus(false, refusal)];
    const version = toVersion(reply.version);
    const told = version && {
      version,
      available: toVersion(reply.availableVersion) ?? new ServiceVersion(),
    };
    if (answer.isPresumed) this.#presumed = told;
    else this.#known = told;
    return reportOf(told);
  }
}

type Told = { version: ServiceVersion; available: ServiceVersion };

function reportOf(told: Told | undefined): Report {
  if (!told) return [new ResponseStatus(false, 'An error occurred processing the version.')];
  const { version, available } = told;
  return [new ResponseStatus(true), version.toString(), version, available];
}

/** `isPresumed`: nobody has told it, so that it is asked again the next time. */
type Answer = { reply: unknown; isPresumed?: true } | FailedRequest;

async function fetchVersion(service: Service): Promise<Answer> {
  const isSameHost = service.watchHost();
  const isXss = service.isXss();
  const request: Request = {
    url: service.url() + urls.version,
    data: { output: 'json' },
    dataType: 'text',
    rank: 'load',
  };
  const script = updateRequestForXss(request, service);
  let answer = await send(sendHttp, request);
  // Old web services answer other sites by scripts alone. Silence is no sign of age.
  if (isXss && isUnreadable(answer)) answer = await send(sendScript, script);
  if (!isSameHost()) return withoutReply('error');
  // The first ones have no such question. So it looks while a proxy stands in for one that restarts.
  const isRefused = !isXss && 'status' in answer && answer.status === 404;
  return isRefused ? { reply: FIRST_VERSION, isPresumed: true } : answer;
}

const isUnreadable = (answer: Answer) =>
  'status' in answer && answer.status === 0 && answer.statusText === 'error';

const send = (by: (request: Request) => void, request: Request) =>
  new Promise<Answer>((resolve) =>
    by({ ...request, success: (reply) => resolve({ reply }), error: resolve }),
  );

/** Older web services answer with the bare version. */
function readVersion(reply: unknown): VersionReply {
  const content = typeof reply === 'string' ? (parseJson(reply) ?? bareWord(reply)) : reply;
  return typeof content === 'object' && content !== null ? content : { version: content };
}

function toVersion(text: unknown): ServiceVersion | undefined {
  const version = new ServiceVersion();
  return typeof text === 'string' && version.populateFromString(text) ? version : undefined;
}
