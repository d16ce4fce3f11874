import type * as KZWEB2 from '../../api-v2';
import type { ArchiveTarget } from './ArchiveTarget';
import { documentIn, idIn, numberIn, type StoredDocument, textIn } from './StoredDocument';
import { getCameraKey, getServerKey } from './StoreUtils';

/** What is shown of a copy that its recorder would otherwise tell. */
export type ArchiveCameraDisplay = {
  /** The recorder's time zone in hours east of GMT, where it has told one. */
  gmtOffset: number | undefined;
};

type Fields = Pick<
  ArchiveCamera,
  'id' | 'name' | 'key' | 'targetId' | 'server' | 'serverKey' | 'service' | 'display' | 'frameRate'
>;

/** What a cloud archive keeps of a recorder's camera. It can be used while its recorder is out of reach. */
export class ArchiveCamera {
  /** As the cloud knows the camera: the recorder's hardware address, "_" and the camera's id. */
  readonly id: string;
  readonly name: string;
  /** That of the recorder's camera. */
  readonly key: string;
  readonly targetId: number;
  /** The recorder's name. */
  readonly server: string;
  readonly serverKey: string;
  /** The web service's name. */
  readonly service: string;
  readonly display: ArchiveCameraDisplay;
  readonly frameRate: number;

  constructor(fields: Fields) {
    this.id = fields.id;
    this.name = fields.name;
    this.key = fields.key;
    this.targetId = fields.targetId;
    this.server = fields.server;
    this.serverKey = fields.serverKey;
    this.service = fields.service;
    this.display = fields.display;
    this.frameRate = fields.frameRate;
  }

  /** Nothing where the recorder tells no hardware address, without which the cloud can't be asked for the copy. */
  static fromCamera(
    camera: KZWEB2.Camera,
    { id: targetId }: Pick<ArchiveTarget, 'id'>,
  ): ArchiveCamera | undefined {
    const { server, name, frameRate } = camera;
    if (!server.macAddress) return undefined;
    return new ArchiveCamera({
      id: `${server.macAddress.replaceAll('-', '').toLowerCase()}_${camera.id}`,
      name,
      key: getCameraKey(camera),
      targetId,
      server: server.name,
      serverKey: getServerKey(server),
      service: server.service.name,
      display: { gmtOffset: server.getTimeZone() },
      frameRate,
    });
  }

  /** Nothing for a damaged entry. */
  static fromStorage(document: StoredDocument): ArchiveCamera | undefined {
    const id = idIn(document, 'id');
    const [key, serverKey] = [textIn(document, 'key'), textIn(document, 'serverKey')];
    const targetId = numberIn(document, 'targetId');
    if (id === undefined || !key || !serverKey || targetId === undefined) return undefined;
    return new ArchiveCamera({
      id: `${id}`,
      name: textIn(document, 'name'),
      key,
      targetId,
      server: textIn(document, 'server'),
      serverKey,
      service: textIn(document, 'service'),
      display: { gmtOffset: numberIn(documentIn(document, 'display'), 'gmtOffset') },
      frameRate: numberIn(document, 'frameRate') ?? 0,
    });
  }

  toStorage(): StoredDocument {
    const { id, name, key, targetId, server, serverKey, service, display, frameRate } = this;
    return {
      id,
      name,
      key,
      targetId,
      server,
      serverKey,
      service,
      display: { gmtOffset: display.gmtOffset },
      frameRate,
    };
  }
}
