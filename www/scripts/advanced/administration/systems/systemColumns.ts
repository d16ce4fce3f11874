import { html, type TemplateResult } from 'lit-html';
import { serverStatus } from '../../../api-v2/head/states';
import type { SystemEntry } from '../../core/records';
import { _ } from '../../core/texts';
import type { Column } from '../../kit/table/Column';
import { connectionStatusOf } from '../connectionStatus';

type Cells = {
  drawConnection: (system: SystemEntry) => TemplateResult;
  statusOf: (system: SystemEntry) => number | undefined;
};

/**
 * The numbers under which browsers remember which columns are hidden, wherever those stand. A new column takes the next one,
 * and none is ever given to another column.
 */
export const columnNumbers = {
  position: 0,
  name: 1,
  serialNumber: 2,
  model: 3,
  address: 4,
  connection: 5,
  macAddress: 6,
  version: 7,
  status: 8,
  days: 9,
} as const;

export type SystemColumn = Column<SystemEntry, keyof typeof columnNumbers>;

/** What the list of systems says of each. */
export function systemColumns({ drawConnection, statusOf }: Cells): SystemColumn[] {
  const detailsOf = ({ instance }: SystemEntry) => instance.server.detailInfo;
  const daysOf = (system: SystemEntry) =>
    system.instance.loaded ? detailsOf(system)?.daysRecordedVideo : undefined;
  const stateOf = (system: SystemEntry) => describeStatus(statusOf(system));
  return [
    { name: 'position', title: '#', isPosition: true },
    longTextColumn('name', _('Name'), ({ instance }) => instance.server.name),
    { name: 'serialNumber', title: _('Serial Number'), text: (system) => detailsOf(system)?.serialNo ?? '' },
    { name: 'model', title: _('Model'), text: (system) => modelText(detailsOf(system)?.modelNo) },
    longTextColumn('address', _('Address'), (system) => detailsOf(system)?.address ?? ''),
    {
      name: 'connection',
      title: _('Connection'),
      text: (system) => connectionStatusOf(system).text,
      cell: drawConnection,
    },
    { name: 'macAddress', title: _('MAC Address'), text: ({ instance }) => instance.server.macAddress ?? '' },
    { name: 'version', title: _('Version'), text: (system) => detailsOf(system)?.version ?? '' },
    {
      name: 'status',
      title: _('Status'),
      text: (system) => stateOf(system).text,
      cell: (system) => {
        const { look, text } = stateOf(system);
        return html`<span class=${`serverStatus ${look}`}>${text}</span>`;
      },
    },
    {
      name: 'days',
      title: _('Days Recorded'),
      text: (system) => `${daysOf(system) ?? ''}`,
      sortValue: (system) => daysOf(system) ?? -1,
    },
  ];
}

/** What has no room in its column is cut off there, and has a tool tip with the whole text. */
export const longTextColumn = <Name extends string>(
  name: Name,
  title: string,
  text: (system: SystemEntry) => string,
): Column<SystemEntry, Name> => ({
  name,
  title,
  text,
  cell: (system) => html`<span title=${text(system)}>${text(system)}</span>`,
});

/** A recorder that runs on any computer has no model. */
export const modelText = (model = ''): string => (model === 'unknown' ? _('Software') : model);

function describeStatus(status: number | undefined): { look: string; text: string } {
  if (status === undefined) return { look: '', text: '' };
  if (status === serverStatus.alarm) return { look: 'alarm', text: _('ALARM') };
  if (status === serverStatus.motion) return { look: 'motion', text: _('MOTION') };
  return { look: 'normal', text: _('NORMAL') };
}
