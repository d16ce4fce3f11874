import { connectionProtocols } from '../../www/scripts/api-v2/head/deviceTypes';

const { none, http, preferHttps, requireHttps } = connectionProtocols;

/** The kinds of IP devices that the recorders support, as clients get them. The first is that of all old cameras. */
export const deviceTypes = [
  {
    name: 'Acme',
    defaultUser: 'recorder',
    defaultPassword: 'acme-fogbank',
    defaultPort: 80,
    defaultConnectionProtocol: http,
    connectionProtocolOptions: [http, preferHttps, requireHttps],
  },
  {
    name: 'Acme Encoder',
    defaultUser: 'admin',
    defaultPassword: 'acme-lighthouse',
    defaultPort: 8443,
    defaultConnectionProtocol: requireHttps,
    connectionProtocolOptions: [requireHttps],
  },
  {
    name: 'RTSP', // its address is that of a stream, with whatever the stream wants
    defaultUser: '',
    defaultPassword: '',
    defaultPort: 0,
    defaultConnectionProtocol: none,
    connectionProtocolOptions: [none],
  },
  {
    name: 'Multicast Receiver',
    defaultUser: '',
    defaultPassword: '',
    defaultPort: 0, // it has none
    defaultConnectionProtocol: none,
    connectionProtocolOptions: [none],
  },
] as const;
