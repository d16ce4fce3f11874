import type { Locator, Page } from 'playwright';
import type { SteeredRequests } from '../../../demo/steering';
import { waitFor } from '../../../test/node/engines/waitFor';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { type ClientSite, publish } from '../ClientSite';

/** The requests for recorded pictures: those of a search, and those while the user moves through it. */
export const PICTURES: readonly SteeredRequests[] = [urls.video, { path: urls.metadata, action: 'frame' }];

/** Times are in milliseconds since 1970. */
export type Searched = { start: number; end: number; isServerTime?: boolean };

/** The browser client with the cameras of the test room in search mode. */
export class SearchPage {
  private constructor(readonly page: Page) {}

  static async open(site: ClientSite, probe?: string): Promise<SearchPage> {
    const page = await (await site.openContext()).newPage();
    if (probe) await page.addInitScript(probe);
    await site.connectAll(page);
    await publish(page, 'modeChange', 'search');
    await page.locator('#SearchButton').waitFor();
    return new SearchPage(page);
  }

  /** Searches all cameras, and waits until their rows are there. */
  async search({ start, end, isServerTime = false }: Searched): Promise<void> {
    await this.page.evaluate(writeSearch({ start, end, isServerTime }));
    // Until the answer has come, all is as the search before has left it.
    await waitFor('the answer', () =>
      this.page.evaluate(`(() => {
        const { searched } = KZ.controller.state;
        return Number(searched?.start) === ${start} && searched.clock.isOfRecorder === ${isServerTime};
      })()`),
    );
    await waitFor('the rows', async () => (await this.names.count()) === 16);
    await waitFor('the search', () => this.page.evaluate('KZ.controller.state.search !== undefined'));
  }

  get names(): Locator {
    return this.page.locator('.inputNames button');
  }

  /** Where the rows lie in the window. */
  async findRows(): Promise<{ left: number; top: number; width: number }> {
    const box = await this.page.locator('#metadataContent').boundingBox();
    if (!box) throw new Error('There are no rows.');
    return { left: box.x, top: box.y, width: box.width };
  }
}

export const writeSearch = ({ start, end, isServerTime = false }: Searched): string => `(() => {
  const { server, cameras } = KZ.controller.state.serversInfo[0].instance;
  const range = [new Date(${start}), new Date(${end})];
  KZ.publish('retrieveSearchMetadata', server, cameras.slice(0, 16), [], ...range, ${isServerTime});
})()`;
