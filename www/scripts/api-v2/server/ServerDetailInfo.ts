import { numberOf, type Sent, textOf } from '../request/reading';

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

/** Reads the part of a log-in reply or of a server-list element that describes the recorder. */
export const readDetailInfo = ({
  address,
  port,
  model,
  serial,
  version,
  daysRecordedVideo,
}: Sent): ServerDetailInfo =>
  new ServerDetailInfo(
    textOf(address),
    numberOf(port),
    textOf(model),
    textOf(serial),
    textOf(version),
    numberOf(daysRecordedVideo),
  );

/** Reads an element of a server list; one without an address has no details. */
export function processServerDetails(element: Sent): ServerDetailInfo | undefined {
  return (element.address ?? null) === null ? undefined : readDetailInfo(element);
}
