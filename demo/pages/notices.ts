import { escape as escapeMarkup } from 'es-toolkit';
import type { DemoReply } from '../http';
import { Refusal } from '../Refusal';
import { asPage } from './asPage';
import type { WebRoot } from './WebRoot';

type Entry = { path: string; libs: string[] };

/** What must be shown of the libraries that the pages ship, as markup to be put into a dialog. */
export async function sendNotices(root: WebRoot): Promise<DemoReply> {
  const index = await root.readText('licenses/index.json');
  if (index === undefined)
    throw new Refusal('There is no list of libraries: the pages have not been built.', 404);
  const entries: Entry[] = JSON.parse(index);
  return asPage((await Promise.all(entries.map((entry) => describe(root, entry)))).join('\n'));
}

const describe = async (root: WebRoot, { path, libs }: Entry) => `<section class="licenseInfo">
<h3 class="modules">${escapeMarkup(libs.join(', '))}</h3>
<pre class="license">${escapeMarkup((await root.readText(path)) ?? '')}</pre>
</section>`;
