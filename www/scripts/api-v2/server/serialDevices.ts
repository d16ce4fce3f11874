import {
  IpSerialDeviceConnectionInfo,
  SerialDevice,
  SerialDeviceLineInfo,
  UartSerialDeviceConnectionInfo,
} from '../events';
import { SerialDeviceTypes } from '../head/serialTypes';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { type Callback, call, listOf } from '../request/call';
import type { Server } from '../Server';

type DeviceReply = {
  id: ItemId;
  name: string;
  maxLineLength?: number;
  lineEnding?: string;
  timeout?: number;
  use?: number;
  profile?: ItemId | null;
};

type UartReply = DeviceReply & {
  port: string;
  baudRate?: number;
  dataBits?: number;
  stopBits?: number;
  parity?: number;
  flowControl?: number;
};

type IpReply = DeviceReply & { address: string; type?: number; ipPort?: number; remotePort?: number };

export function getSerialDevices(server: Server, callback: Callback<[SerialDevice[]]>): void {
  const create = (
    { id, name, maxLineLength, lineEnding, timeout, use, profile }: DeviceReply,
    type: number,
    connection: SerialDevice['connectionInfo'],
  ) => {
    const lineInfo = new SerialDeviceLineInfo(maxLineLength, lineEnding, timeout);
    return new SerialDevice(server, id, name, connection, lineInfo, use, type, profile);
  };
  const read = ({ uart, ip }: { uart?: UartReply[]; ip?: IpReply[] }): [SerialDevice[]] => {
    const uartDevices = listOf(uart).map((device) =>
      create(device, SerialDeviceTypes.Uart, readUartConnection(device)),
    );
    const ipDevices = listOf(ip).map((device) =>
      create(device, SerialDeviceTypes.Ip, readIpConnection(device)),
    );
    return [[...uartDevices, ...ipDevices]];
  };
  call(server.service, { path: urls.serialDevices, data: { s: server.sessionId } }, callback, read);
}

const readUartConnection = ({ port, baudRate, dataBits, stopBits, parity, flowControl }: UartReply) =>
  new UartSerialDeviceConnectionInfo(port, baudRate, dataBits, stopBits, parity, flowControl);

const readIpConnection = ({ address, type, ipPort, remotePort }: IpReply) =>
  new IpSerialDeviceConnectionInfo(address, type, ipPort, remotePort);
