import { Refusal } from '../Refusal';
import { readWholeNumber } from '../readWholeNumber';
import { readDealings } from './accounts';
import type { Connection, ConnectionSettings } from './Connections';

const SECTION = '[server]';

export function readConnection(data: URLSearchParams): ConnectionSettings {
  const address = data.get('address')?.trim();
  if (!address) throw new Refusal('A connection needs an address');
  return { address, port: readWholeNumber(data.get('port') ?? ''), ...readDealings(data) };
}

/** What the web service tells of a connection to those who may change it. */
export const describeConnection = ({ id, recorder: _recorder, ...settings }: Connection) => ({
  id,
  ...settings,
});

/** A section for each connection, with a line for each setting. A value is encoded as in an address, so it has one line. */
export const writeServerList = (connections: readonly Connection[]): string =>
  connections
    .map((connection) => {
      const { id: _id, ...settings } = describeConnection(connection);
      const lines = Object.entries(settings).map(([name, value]) => `${name}=${encodeURIComponent(value)}`);
      return [SECTION, ...lines, ''].join('\n');
    })
    .join('\n');

/** A list that can't be read whole changes nothing. */
export function readServerList(text: string): ConnectionSettings[] {
  const [start = '', ...sections] = text.split(SECTION);
  if (start.trim() || sections.length === 0) throw new Refusal('This is no list of servers');
  return sections.map((section) =>
    readConnection(new URLSearchParams(section.trim().split(/\s+/).join('&'))),
  );
}
