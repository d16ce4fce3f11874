import type { Serial } from '../connectedDevices';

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
