import type { Site } from '../Site';

/** Milliseconds for which a restart keeps the web service away. */
const RESTART_TIME = 2_000;

/** Has a web service go away, and come back with all that was waiting for it. */
export class Restarts {
  #isDue = false;
  #timer: NodeJS.Timeout | undefined;

  constructor(private readonly site: Site) {}

  begin(): void {
    const { configuration, displays, pushClients } = this.site;
    configuration.log.note('INFO', 'The web service is restarting.');
    this.site.endSessions();
    displays.forgetAll();
    pushClients.forgetAll();
    this.site.setOffline(true);
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => {
      this.#isDue = true;
      void this.comeBack();
    }, configuration.maintenance.restartTime ?? RESTART_TIME);
  }

  /** Ends a restart that has taken its time, unless something keeps the web service away. */
  async comeBack(): Promise<void> {
    const { maintenance, settings, certificates, ports, log } = this.site.configuration;
    if (!this.#isDue || maintenance.staysAway) return;
    this.#isDue = false;
    this.site.serviceLogin = settings.externalAuth.type;
    const certificate = certificates.current;
    if (certificate) this.site.entrances.setCertificate(certificate);
    await ports.move(certificate && settings.httpPolicy);
    this.site.startedAt = new Date();
    this.site.setOffline(false);
    log.note('INFO', `The web service has started in version ${this.site.version}.`);
  }

  /** Gives up a restart, for a web service that ends for good. */
  cancel(): void {
    clearTimeout(this.#timer);
  }
}
