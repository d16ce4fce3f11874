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
  /** What it has sent within a span of time; nothing without it. */
  textBetween?: (from: number, to: number) => SerialText[];
};

/** Lines that came together, and when that was, in milliseconds since 1970. */
export type SerialText = { time: number; lines: readonly string[] };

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

export type SerialProfile = {
  id: number;
  name: string;
  start: string;
  end: string;
  keywords?: { id: number; match: string; enabled: boolean }[];
  /** Lines with such a text are left out. */
  masks?: SerialMatch[];
  replacements?: (SerialMatch & { replace: string })[];
  rules?: { id: number; name: string; patterns: SerialPattern[] }[];
};

/** A text, and whether it counts in live and in recorded text. */
type SerialMatch = { match: string; live: boolean; search: boolean };

/** The numbers are those of `serialTypes`. */
type SerialPattern = { id: number; fieldPosition: number; field: string; op: number; value: string };
