import { getPhoneShell } from '../../host/phoneShell';
import { type NetworkSpeed, NetworkSpeeds } from '../../types/NetworkSpeeds';

/** The kinds of network that a device can be on. */
export const ConnectionTypes = {
  unknown: 'unknown',
  none: 'none',
  ethernet: 'ethernet',
  wifi: 'wifi',
  /** A mobile network of any generation. */
  cell: 'cell',
  cell_2g: 'cell_2g',
  cell_3g: 'cell_3g',
  cell_4g: 'cell_4g',
} as const;
export type ConnectionType = (typeof ConnectionTypes)[keyof typeof ConnectionTypes];

/** What follows "Network connection has changed to". */
export const ConnectionTypesValues: Readonly<Record<ConnectionType, string>> = {
  unknown: KZ.N_('an unknown network'),
  none: KZ.N_('no network'),
  ethernet: KZ.N_('Ethernet'),
  wifi: KZ.N_('Wi-Fi'),
  cell: KZ.N_('a mobile network'),
  cell_2g: KZ.N_('a 2G network'),
  cell_3g: KZ.N_('a 3G network'),
  cell_4g: KZ.N_('a 4G network'),
};

/** What phones and browsers call them. A kind without an entry is unknown. */
const KINDS: Readonly<Record<string, ConnectionType>> = {
  none: ConnectionTypes.none,
  ethernet: ConnectionTypes.ethernet,
  wifi: ConnectionTypes.wifi,
  cellular: ConnectionTypes.cell,
  '2g': ConnectionTypes.cell_2g,
  '3g': ConnectionTypes.cell_3g,
  '4g': ConnectionTypes.cell_4g,
  '5g': ConnectionTypes.cell_4g,
};

/** The effective types that browsers measure. */
const MEASURED_SPEEDS: Readonly<Record<string, NetworkSpeed>> = {
  'slow-2g': NetworkSpeeds.cell_2g_slow,
  '2g': NetworkSpeeds.cell_2g,
  '3g': NetworkSpeeds.cell_3g,
  '4g': NetworkSpeeds.cell_4g,
};

/** What can be expected of a network that nobody has measured. */
const USUAL_SPEEDS: Readonly<Record<ConnectionType, NetworkSpeed>> = {
  unknown: NetworkSpeeds.unknown,
  none: NetworkSpeeds.unknown,
  ethernet: NetworkSpeeds.cell_4g,
  wifi: NetworkSpeeds.cell_4g,
  cell: NetworkSpeeds.cell_3g,
  cell_2g: NetworkSpeeds.cell_2g,
  cell_3g: NetworkSpeeds.cell_3g,
  cell_4g: NetworkSpeeds.cell_4g,
};

/** What only some browsers tell, and TypeScript therefore doesn't know. */
type BrowserNetwork = { connection?: { type?: string; effectiveType?: string } };

const getBrowserNetwork = () => (navigator as BrowserNetwork).connection;

export function getConnectionType(): ConnectionType {
  const kind = getPhoneShell()?.connection?.type ?? getBrowserNetwork()?.type ?? '';
  return KINDS[kind] ?? ConnectionTypes.unknown;
}

/** As measured by the browser, else as usual for the kind of network that the phone names. */
export function getEffectiveSpeed(): NetworkSpeed {
  return MEASURED_SPEEDS[getBrowserNetwork()?.effectiveType ?? ''] ?? USUAL_SPEEDS[getConnectionType()];
}
