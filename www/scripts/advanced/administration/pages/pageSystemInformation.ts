/*
 * Shows the users and the plug-ins of one system in two `FollowedTable`s. Each is told how to read
 * its list, which topic reports changes and which facts identify a row. They share one
 * `SubscriptionManager`, which is bound to the end of the page. Choosing a row in one table
 * unselects the other, so the two act as a single selection.
 */
import '../../../../css/advanced/pages/pageSystemInformation.css';
import { formatString } from '@brinmoor/localization/formatString';
import { html } from 'lit-html';
import { pubSubTopic } from '../../../api-v2/head/channelTypes';
import type { SystemPluginInfo, SystemUsageInfo } from '../../../api-v2/server/systemInfo';
import { _ } from '../../core/texts';
import { SubscriptionManager } from '../../systems/SubscriptionManager';
import type { PageScript } from '../ConfigPage';
import { nameSystem } from '../nameSystem';
import { accessLevelText } from '../systems/accessLevelText';
import { FollowedTable } from '../systems/FollowedTable';

export { default as markup } from '../../../../partials/pageSystemInformation.html?raw';

/** The page that shows who is connected to a system, and what it has been extended with. */
export const start: PageScript = (page) => {
  nameSystem(page);
  const subscriptions = new SubscriptionManager(page.ending);
  const users = new FollowedTable<SystemUsageInfo>({
    page,
    subscriptions,
    name: 'usage',
    columns: [
      { name: 'username', title: _('User'), text: ({ username }) => username },
      { name: 'level', title: _('Access'), text: ({ level }) => accessLevelText(level) },
      { name: 'address', title: _('Address'), text: ({ address }) => address },
      {
        name: 'streams',
        title: _('Streams'),
        text: ({ streams }) => `${streams}`,
        // Sorts by number: as text, 10 would come before 9.
        sortValue: ({ streams }) => streams,
      },
      { name: 'audit', title: _('Audited'), text: ({ audit }) => (audit ? _('YES') : _('NO')) },
      { name: 'instanceName', title: _('Instance'), text: ({ instanceName }) => instanceName },
    ],
    topic: pubSubTopic.activeUsers,
    read: (server, callback) => server.getSystemUsageInfo(callback),
    // Streams are left out because they change while a user stays connected; a row whose streams
    // go from 1 to 4 remains the same row and keeps its selection.
    factsOf: ({ username, address, instanceName }) => [username, address, instanceName],
    rowName: 'user',
    emptyText: _('Nobody is connected.'),
    // `plugins` is declared further down, which works because this runs only on a choice, after
    // `start` has set both tables up.
    onChoose: () => plugins.unselect(),
    isLasting: false, // whoever was connected isn't any more once the recorder has started anew
  });
  const plugins = new FollowedTable<SystemPluginInfo>({
    page,
    subscriptions,
    name: 'plugins',
    columns: [
      { name: 'name', title: _('Name'), text: ({ name }) => name },
      { name: 'filename', title: _('File'), text: ({ filename }) => filename },
      { name: 'version', title: _('Version'), text: ({ version }) => version },
      {
        name: 'status',
        title: _('Status'),
        text: statusText,
        cell: (plugin) => html`<span class=${plugin.status ? '' : 'bad'}>${statusText(plugin)}</span>`,
      },
    ],
    topic: pubSubTopic.plugins,
    read: (server, callback) => server.getSystemPluginInfo(callback),
    // Version and status are no part of the identity, so a plug-in that changes either keeps its
    // row.
    factsOf: ({ name, filename }) => [name, filename],
    rowName: 'plugin',
    emptyText: _('This system has no plug-ins.'),
    onChoose: () => users.unselect(),
    isLasting: true,
  });
};

/**
 * A plug-in that failed with error code 12 reads "Failed (12)"; the code is shown only on failure.
 */
const statusText = ({ status, errorCode }: SystemPluginInfo): string =>
  status ? _('OK') : formatString(_('Failed ({0})'), [errorCode]);
