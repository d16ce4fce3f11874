import { escape as escapeMarkup } from 'es-toolkit';
import { pages } from '../../www/scripts/api-v2/head/pages';
import { urls } from '../../www/scripts/api-v2/head/urls';
import type { DemoReply, DemoRequest } from '../http';
import type { Site } from '../Site';
import { asPage } from './asPage';
import { cookieToken } from './serviceCookie';

const TEMPLATE = 'advanced.html';

/** The page of the browser client, for those who are logged in to the web service where it wants that. */
export async function showHostPage(site: Site, request: DemoRequest): Promise<DemoReply> {
  if (!mayOpen(site, request)) {
    const path = `${pages.advanced}${request.query.size ? `?${request.query}` : ''}`;
    return { status: 303, headers: { Location: `${urls.login}?${new URLSearchParams({ path })}` } };
  }
  const template = await site.webRoot.readText(TEMPLATE);
  if (template === undefined) {
    return { status: 404, body: 'The browser client has not been built yet: run "npm run build" first.' };
  }
  const contents: Readonly<Record<string, string>> = {
    resourceKey: escapeMarkup(site.resourceKey),
    settings: [...site.pageDefaults].map(describeDefault).join('\n'),
    buildTime: `${await site.webRoot.timeOf(TEMPLATE)}`,
  };
  return asPage(template.replaceAll(/\{\{(\w+)\}\}/g, (place, name: string) => contents[name] ?? place));
}

/** A link from elsewhere may lead here. A foreign page's script may not read the key, and names its origin. */
const mayOpen = (site: Site, request: DemoRequest) =>
  site.serviceLogin === 'none' ||
  (request.incoming.headers.origin === undefined && site.serviceTokens.isValid(cookieToken(request)));

const describeDefault = ([name, value]: [string, string]) =>
  `<input name="${escapeMarkup(name)}" value="${escapeMarkup(value)}">`;
