import {
  IpSerialDeviceConnectionInfo,
  SerialDevice,
  SerialDeviceLineInfo,
  UartSerialDeviceConnectionInfo,
} from '../events';
import { SerialDeviceTypes } from '../head/serialTypes';
import { urls } from '../head/urls';
import { ask, type Callback } from '../request/call';
import {
  type Details,
  idOf,
  listOf,
  needed,
  numberOf,
  recordOf,
  type Sent,
  textOf,
} from '../request/reading';
import type { Server } from '../Server';

const deviceMembers = {
  id: needed(idOf),
  name: textOf,
  maxLineLength: numberOf,
  lineEnding: textOf,
  timeout: numberOf,
  use: numberOf,
  profile: idOf,
};

const uartRecord = recordOf({
  ...deviceMembers,
  port: textOf,
  baudRate: numberOf,
  dataBits: numberOf,
  stopBits: numberOf,
  parity: numberOf,
  flowControl: numberOf,
});

const ipRecord = recordOf({
  ...deviceMembers,
  address: textOf,
  type: numberOf,
  ipPort: numberOf,
  remotePort: numberOf,
});

const devicesRecord = recordOf({ uart: listOf(uartRecord), ip: listOf(ipRecord) });

export function getSerialDevices(server: Server, callback: Callback<[SerialDevice[]]>): void {
  const create = (
    { id, name = '', maxLineLength, lineEnding, timeout, use, profile }: Details<typeof deviceMembers>,
    type: number,
    connection: SerialDevice['connectionInfo'],
  ) => {
    const lineInfo = new SerialDeviceLineInfo(maxLineLength, lineEnding, timeout);
    return new SerialDevice(server, id, name, connection, lineInfo, use, type, profile);
  };
  const read = (reply: Sent): [SerialDevice[]] => {
    const { uart = [], ip = [] } = needed(devicesRecord)(reply);
    const uartDevices = uart.map((device) => {
      const { port = '', baudRate, dataBits, stopBits, parity, flowControl } = device;
      return create(
        device,
        SerialDeviceTypes.Uart,
        new UartSerialDeviceConnectionInfo(port, baudRate, dataBits, stopBits, parity, flowControl),
      );
    });
    const ipDevices = ip.map((device) => {
      const { address = '', type, ipPort, remotePort } = device;
      return create(
        device,
        SerialDeviceTypes.Ip,
        new IpSerialDeviceConnectionInfo(address, type, ipPort, remotePort),
      );
    });
    return [[...uartDevices, ...ipDevices]];
  };
  ask(server.service, { path: urls.serialDevices, data: { s: server.sessionId } }, callback, read);
}
