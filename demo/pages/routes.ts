import { pages } from '../../www/scripts/api-v2/head/pages';
import type { DemoReply, DemoRequest, Route } from '../http';
import { noSuchPath } from '../Refusal';
import type { Site } from '../Site';
import { asPage } from './asPage';
import { sendCatalogue } from './catalogue';
import { showHostPage } from './hostPage';
import { sendNotices } from './notices';
import { refreshPageRoute } from './refreshPage';
import type { WebRoot } from './WebRoot';

/** What a browser gets for the browser client, by path. */
export const pageRoutes = (site: Site): [path: string, route: Route][] => [
  [pages.advanced, (request) => showHostPage(site, request)],
  [pages.license, () => sendNotices(site.webRoot)],
  [pages.partial, (request) => sendPartial(site.webRoot, request)],
  [pages.refresh, refreshPageRoute(site)],
  [pages.resource, (request) => sendCatalogue(site.webRoot, request)],
];

/** The markup of a page that stands inside the host page. */
async function sendPartial(root: WebRoot, { path, data }: DemoRequest): Promise<DemoReply> {
  const name = data.get('file') ?? '';
  const markup = /^\w+$/.test(name) ? await root.readText(`partials/${name}.html`) : undefined;
  if (markup === undefined) throw noSuchPath(`${path}?file=${name}`);
  return asPage(markup);
}

/** Everything else that a browser asks for is a file. */
export async function sendFile(root: WebRoot, request: DemoRequest): Promise<DemoReply> {
  const answer = request.method === 'GET' ? await root.answer(request) : undefined;
  if (!answer) throw noSuchPath(request.path);
  return answer;
}
