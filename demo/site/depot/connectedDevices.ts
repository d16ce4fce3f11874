import {
  SerialProfileRuleFieldPositions,
  SerialProfileRuleOperatorTypes,
} from '../../../www/scripts/api-v2/head/serialTypes';
import type { Serial } from '../connectedDevices';
import { printTickets } from './weighbridge';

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
      textBetween: printTickets,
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
  profiles: [
    {
      id: 1,
      name: 'Weighbridge',
      start: 'BEGIN',
      end: 'END',
      keywords: [{ id: 1, match: 'TICKET', enabled: true }],
      masks: [{ match: 'DRIVER CARD', live: true, search: true }],
      replacements: [{ match: 'GROSS', replace: 'WEIGHT', live: true, search: true }],
      rules: [
        {
          id: 1,
          name: 'Too Heavy',
          patterns: [
            {
              id: 1,
              fieldPosition: SerialProfileRuleFieldPositions.After,
              field: 'WEIGHT',
              op: SerialProfileRuleOperatorTypes.Greater,
              value: '35',
            },
          ],
        },
      ],
    },
  ],
};
