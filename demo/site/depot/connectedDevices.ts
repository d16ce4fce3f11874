import {
  securityIntegrationsAuthType,
  securityIntegrationsDeviceConnectionStatus,
} from '../../../www/scripts/api-v2/head/securityIntegrationsTypes';
import type { SecurityDevice, Serial } from '../connectedDevices';

export const securityDevices: SecurityDevice[] = [
  {
    id: 1,
    name: 'Doors',
    host: '10.20.0.60',
    port: 5000,
    type: 'Acme',
    enabled: true,
    connectionStatus: securityIntegrationsDeviceConnectionStatus.connectionSuccessful,
    firmware: '4.1.2',
    serial: 'DC-20417',
    user: 'recorder',
    auth: securityIntegrationsAuthType.userPass,
  },
  {
    id: 2,
    name: 'Burglar Alarm',
    host: '10.20.0.61',
    port: 7700,
    type: 'Acme',
    enabled: true,
    connectionStatus: securityIntegrationsDeviceConnectionStatus.connectionSuccessful,
    firmware: '2.8',
    serial: 'BA-88310',
    user: '',
    auth: securityIntegrationsAuthType.accessCode,
  },
];

export const serial: Serial = {
  uart: [
    {
      id: 1,
      name: 'Weighbridge',
      port: 'COM1',
      baudRate: 9600,
      dataBits: 8,
      stopBits: 1,
      parity: 0,
      flowControl: 0,
      maxLineLength: 80,
      lineEnding: '\r\n',
      timeout: 0,
      use: 1,
      profile: 1,
    },
  ],
  ip: [
    {
      id: 2,
      name: 'Number Plates',
      address: '10.20.0.70',
      type: 0,
      ipPort: 4001,
      remotePort: 0,
      maxLineLength: 40,
      lineEnding: '\n',
      timeout: 2,
      use: 1,
      profile: null,
    },
  ],
  profiles: [{ id: 1, name: 'Weighbridge', start: 'BEGIN', end: 'END' }],
};
