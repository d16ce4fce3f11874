/** Text lines, of tills for example, that are kept beside the video. */
export type Serial = { uart: SerialPort[]; ip: SerialAddress[]; profiles: SerialProfile[] };

type SerialDevice = {
  id: number;
  name: string;
  maxLineLength: number;
  lineEnding: string;
  timeout: number;
  use: number;
  profile: number | null;
};

export type SerialPort = SerialDevice & {
  port: string;
  baudRate: number;
  dataBits: number;
  stopBits: number;
  parity: number;
  flowControl: number;
};

export type SerialAddress = SerialDevice & {
  address: string;
  type: number;
  ipPort: number;
  remotePort: number;
};

export type SerialProfile = { id: number; name: string; start: string; end: string };
