/*
 * Renders the settings page of the web service, or a log-in form if the request carries no valid
 * administration token. The settings come from the site's configuration as pairs of name and
 * value, which `describeBox` turns into boxes; the connected recorders go through the same
 * function. Both pages end with the versions, so these can be read without a log-in.
 */
import { escape as escapeMarkup } from 'es-toolkit';
import { serviceLoggingLevels } from '../../www/scripts/api-v2/head/serviceConfigTypes';
import { accountStatus } from '../administration/accounts';
import type { Connection } from '../administration/Connections';
import { administrationToken } from '../administration/requireAdministrator';
import type { DemoReply, DemoRequest } from '../http';
import type { Site } from '../Site';
import { head, showSmallPage } from './smallPage';

/**
 * The configuration page of the web service itself, for its administrators, and for everybody else the log-in to it. It only
 * shows what is set: everything is changed through the client library.
 */
export const showServicePage = (site: Site, request: DemoRequest): DemoReply =>
  site.administrationTokens.isValid(administrationToken(request)) ? showSettings(site) : showLogin(site);

const TITLE = 'Web Service Settings';

/** Clients also look here whether the page is there. */
const describeVersions = ({ version, availableVersion }: Site) =>
  `<p>Installed version: ${version}</p><p>Latest version: ${availableVersion}</p>`;

/**
 * Takes no failure to show, unlike the form for the browser client: the message is in the markup
 * from the start, with the class `hide`.
 */
const showLogin = (site: Site) =>
  showSmallPage({
    title: TITLE,
    sheets: ['service-login'],
    scripts: ['scripts/kzweb2.js', 'scripts/servicePages/serviceLogin.js'],
    content: `${head(site.configuration.settings.basic.name)}
<main>
<h1>${TITLE}</h1>
<form method="post" class="stack">
<p>For those who look after the web service itself.</p>
<label class="field">Username<input id="username" name="username" autocomplete="username"></label>
<label class="field">Password<input id="password" name="password" type="password" autocomplete="current-password"></label>
<p class="error hide" role="alert">Login failed. Invalid username/password.</p>
<button id="login" class="fill">Log in</button>
</form>
<footer>${describeVersions(site)}</footer>
</main>`,
  });

/** A setting and its value, as texts. */
type Entry = readonly [name: string, value: string | number | boolean];

/**
 * Only the value is escaped, since it may come from the configuration or a recorder. The names are
 * constants in this module and have to stay so.
 */
const describeEntry = ([name, value]: Entry) =>
  `<div class="entry"><dt>${name}</dt><dd>${escapeMarkup(describeValue(value))}</dd></div>`;

function describeValue(value: Entry[1]): string {
  if (typeof value === 'boolean') return value ? 'On' : 'Off';
  // The value is made a text before it is tested, so a number 0 shows as "0" and only an empty
  // text as "Not set".
  return `${value}` || 'Not set';
}

/**
 * The title is escaped because it can be a recorder's name or address.
 */
const describeBox = (title: string, entries: readonly Entry[]) => `<section class="box">
<h2>${escapeMarkup(title)}</h2>
<dl>${entries.map(describeEntry).join('')}</dl>
</section>`;

function showSettings(site: Site): DemoReply {
  const { settings, connections, log } = site.configuration;
  const { basic, updates, externalAuth, admin } = settings;
  // Units are joined to their numbers here, as `describeValue` knows nothing of them. Of the
  // administrator only the username goes into the page.
  const boxes = [
    describeBox('General', [
      ['Name', basic.name],
      ['External address', basic.url],
      ['Relay', basic.relay],
      ['Resource key', basic.csrf],
      ['Log-ins end after', `${basic.loginExpiration} minutes`],
      ['Logging level', nameOfLevel(log.level)],
    ]),
    describeBox('Accounts', [
      ['Administrator', admin.username],
      ['Log-in to the web service', externalAuth.type === 'none' ? 'Not needed' : externalAuth.url],
    ]),
    describeBox('Updates', [
      ['Source', updates.url],
      ['Time-out', `${updates.timeout} seconds`],
    ]),
  ];
  return showSmallPage({
    title: TITLE,
    sheets: ['service-configuration'],
    content: `<header class="bar"><h1>${TITLE}</h1></header>
<main>
<h2>Recorders</h2>
<div class="boxes">${connections.list().map(describeRecorder).join('')}</div>
<h2>Settings</h2>
<div class="boxes">${boxes.join('')}</div>
<footer>${describeVersions(site)}</footer>
</main>`,
  });
}

/**
 * `recorder` is undefined while the recorder can't be reached. The address then serves as the
 * title, and model and version are "Unknown".
 */
function describeRecorder(connection: Connection): string {
  const { address, port, recorder } = connection;
  const { passthrough, powerUser } = accountStatus(connection, recorder);
  return describeBox(recorder?.name ?? address, [
    ['Address', `${address}:${port}`],
    ['Status', recorder ? 'Connected' : 'Not reachable'],
    ['Model', recorder?.system.model ?? 'Unknown'],
    ['Version', recorder?.system.version ?? 'Unknown'],
    ['Pass-through account', accountTexts[passthrough] ?? passthrough],
    ['Power user', accountTexts[powerUser] ?? powerUser],
  ]);
}

/**
 * Looks the level up by its value, the reverse of how the table is built. A number that the table
 * lacks is returned itself, so the page still shows something.
 */
const nameOfLevel = (level: number) =>
  Object.entries(serviceLoggingLevels).find(([, value]) => value === level)?.[0] ?? level;

const accountTexts: Readonly<Record<string, string>> = {
  notPresent: 'None',
  valid: 'Valid',
  invalid: 'Refused by the recorder',
};
