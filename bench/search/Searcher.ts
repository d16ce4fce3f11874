/*
 * Opens searches in the page of a visit and ends each in a different way, while counting the
 * searches and the sessions that the demo service has open. A caller hands one of the ways to
 * `repeat`, which runs it and then waits until no session is left. Each way begins with a tap on
 * the live page and returns only when that page is seen again, so they can follow one another in
 * any order. Those that change how the service answers put it back before they end.
 */
import { sum } from 'es-toolkit';
import type { Stretch } from '../../demo/steering';
import { encryptBackup } from '../../test/node/built/encryptBackup';
import { waitFor } from '../../test/node/engines/waitFor';
import { FLAG_FREE_RUN } from '../../www/scripts/api-v2/head/metadataFlags';
import { urls } from '../../www/scripts/api-v2/head/urls';
import type { Visit } from '../lists/Visit';
import { viewOf } from '../live/testRooms';
import { documentsOf } from '../storeSite';

const DAY = 24 * 3_600_000;
const PASSPHRASE = 'search';

/** Of web services that play recordings the older way, and the present one. */
const VERSIONS = { older: '9.6.0.0', newer: '24.09.1.0' };

/** Searches from the live page, and ends that in some way which leads back there. */
export class Searcher {
  /**
   * Grows by one for each start of a search from its button, also for one that fails or finds
   * nothing. Seeks that open further searches aren't counted.
   */
  searches = 0;
  /**
   * The highest number of open sessions seen at the moment a search began to play; it isn't
   * watched in between.
   */
  mostSessions = 0;
  readonly #visit: Visit;

  constructor(visit: Visit) {
    this.#visit = visit;
    this.#record(true);
  }

  /**
   * Waiting after each round keeps a session that closes late from being counted in the next one.
   */
  async repeat(times: number, end: () => Promise<void>): Promise<void> {
    for (let time = 0; time < times; time++) {
      await end();
      await waitFor('the end of all sessions', () => this.countSessions() === 0);
    }
  }

  countSessions(): number {
    return sum(Object.values(this.#demo.openSearches()));
  }

  async leave(): Promise<void> {
    await this.#play();
    await this.#goLive();
  }

  async goBack(): Promise<void> {
    await this.#play();
    await this.#announce('backbutton');
    await this.#seeLive();
  }

  /**
   * Counts as two searches, since the second is started from the form and plays as well.
   */
  async searchAnew(): Promise<void> {
    await this.#play();
    await this.#tap('New Search');
    await this.#play();
    await this.#goLive();
  }

  async reload(): Promise<void> {
    await this.#play();
    await this.#reload();
  }

  async pause(): Promise<void> {
    await this.#play();
    await this.#announce('pause');
    await this.#announce('resume');
    await this.#seeLive();
  }

  async restoreBackup(): Promise<void> {
    await this.#play();
    await this.#restore();
  }

  async #restore(): Promise<void> {
    const { page } = this.#visit;
    const backup = encryptBackup(documentsOf(this.#demo.url, viewOf(1)), PASSPHRASE);
    // Base64 has neither quotes nor backslashes, so the backup can stand between the quotes of the
    // script as it is.
    await page.evaluate(`handleOpenContent('${Buffer.from(backup).toString('base64')}')`);
    await page.getByLabel('Passphrase', { exact: true }).fill(PASSPHRASE);
    await this.#tap('Restore');
    await this.#seeLive();
  }

  /** Each seek opens a search. */
  async seekTheOlderWay(): Promise<void> {
    // The version is changed before the page loads again, and changed back with another reload, so
    // that the next round meets the newer service.
    this.#demo.setVersion(VERSIONS.older);
    await this.#reload();
    await this.#play();
    for (const seek of ['Forward ten seconds', 'Forward ten seconds', 'Back ten seconds'])
      await this.#tap(seek);
    await this.#goLive();
    this.#demo.setVersion(VERSIONS.newer);
    await this.#reload();
  }

  /** Before the recorder has answered. */
  async leaveEarly(): Promise<void> {
    // Older requests are forgotten first, else the wait below would end at once with one of them.
    // The hold must also be in place before the tap, or the answer could arrive before the page is
    // left.
    this.#demo.forgetRequests();
    this.#demo.hold(urls.search);
    await this.#tap('Search');
    await waitFor('the search', () => this.#demo.requests(urls.search).length > 0);
    await this.#goLive();
    // The answer is let go only now, when the live page is already shown.
    this.#demo.release(urls.search);
    // Counted by hand, as `#play` would wait for a playback that doesn't come.
    this.searches += 1;
  }

  async failByHalf(): Promise<void> {
    const timelines = { path: urls.metadata, action: '' };
    // Only metadata requests with an empty action fail; the search request itself is answered as
    // usual.
    this.#demo.answer(timelines, { status: 500 });
    await this.#tap('Search');
    await this.#visit.page.getByText('The search has failed').waitFor();
    await this.#visit.page.getByRole('dialog').getByRole('button').last().click();
    await this.#goLive();
    this.#demo.release(timelines);
    this.searches += 1;
  }

  async findNothing(): Promise<void> {
    // Takes the recordings away for this one search, and gives them back once the live page is
    // seen.
    this.#record(false);
    await this.#tap('Search');
    await this.#visit.page.getByText('No recordings were found').waitFor();
    await this.#goLive();
    this.#record(true);
    this.searches += 1;
  }

  async switchOffRecorder(): Promise<void> {
    await this.#play();
    await this.#tap('Menu');
    await this.#tap('Manage Servers');
    const recorder = this.#visit.page.getByRole('checkbox', { name: 'Test Room' });
    await recorder.uncheck();
    await recorder.check();
    await this.#restore(); // its camera has left the live page
  }

  get #demo() {
    return this.#visit.installation.demo;
  }

  #record(hasRecordings: boolean): void {
    const now = Date.now();
    // One stretch from a day ago until a day ahead, so that a search around the present finds
    // recordings without a gap, however long the run takes.
    const all: Stretch = { start: now - DAY, end: now + DAY, flags: FLAG_FREE_RUN };
    this.#demo.setRecordings(20, { camera: 1 }, hasRecordings ? [all] : []);
    this.#demo.setClips(20, 1, []);
  }

  /** Tells the application what the phone does. */
  async #announce(event: 'pause' | 'resume' | 'backbutton'): Promise<void> {
    await this.#visit.page.evaluate(`document.dispatchEvent(new Event('${event}'))`);
  }

  async #tap(name: string): Promise<void> {
    // Without `exact`, "Search" would also match "New Search", and a click on a name that fits two
    // buttons fails.
    await this.#visit.page.getByRole('button', { name, exact: true }).click();
  }

  async #play(): Promise<void> {
    await this.#tap('Search');
    // The button to pause shows that playback has begun; only then are the sessions counted.
    await this.#visit.page.getByRole('button', { name: 'Pause', exact: true }).waitFor();
    this.searches += 1;
    this.mostSessions = Math.max(this.mostSessions, this.countSessions());
  }

  async #goLive(): Promise<void> {
    await this.#tap('Menu');
    await this.#tap('Live');
    await this.#seeLive();
  }

  async #reload(): Promise<void> {
    await this.#visit.page.reload();
    await this.#seeLive();
  }

  async #seeLive(): Promise<void> {
    const { page } = this.#visit;
    // The menu has to be gone first, as it could cover the buttons that the next step taps.
    await page.getByRole('navigation').waitFor({ state: 'hidden' });
    await page.getByRole('heading', { name: 'Live', exact: true }).waitFor();
    await page.getByRole('button', { name: 'Camera 1', exact: true }).waitFor();
  }
}
