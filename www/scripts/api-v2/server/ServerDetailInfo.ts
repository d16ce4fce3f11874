/** What a recorder tells about itself. */
export class ServerDetailInfo {
  /** @param version the version of the recorder's software */
  constructor(
    public address = '',
    public port = 0,
    public modelNo = '',
    public serialNo = '',
    public version = '',
    public daysRecordedVideo = 0,
  ) {}
}

/** The part of a log-in reply or of a server-list element that describes the recorder. */
export type DetailReply = {
  address?: string;
  port?: number;
  model?: string;
  serial?: string;
  version?: string;
  daysRecordedVideo?: number;
  licenseInfo?: { macAddress?: string } | null;
};

export function readDetailInfo(reply: DetailReply): ServerDetailInfo {
  const { address, port, model, serial, version, daysRecordedVideo } = reply;
  return new ServerDetailInfo(address, port, model, serial, version, daysRecordedVideo);
}

/** Reads an element of a server list; one without an address has no details. */
export function processServerDetails(element: DetailReply): ServerDetailInfo | undefined {
  return typeof element.address === 'string' ? readDetailInfo(element) : undefined;
}
