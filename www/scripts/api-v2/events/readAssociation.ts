import type { ItemId } from '../ItemId';
import { listOf } from '../request/call';
import type { Server } from '../Server';
import type { Camera } from '../video';
import { Association, AssociationItem } from './Association';
import { type FontReply, readFont } from './readFont';

export type AssociationReply = FontReply & {
  guid?: string;
  items?: { id: ItemId; type?: number; position?: number; statusOnly?: boolean; extra?: number | null }[];
  label?: number;
  overlayStyle?: number;
  position?: number;
  backgroundColor?: number;
  opacity?: number;
};

/** @param camera null in a list, where `cameraId` names it */
export function readAssociation(reply: AssociationReply, server: Server, camera: Camera | null): Association {
  const items = listOf(reply.items).map(
    ({ id, type, position, statusOnly, extra }) => new AssociationItem(id, type, position, statusOnly, extra),
  );
  return new Association(
    server,
    camera,
    reply.guid,
    items,
    reply.label,
    reply.overlayStyle,
    reply.position,
    reply.backgroundColor,
    reply.opacity,
    readFont(reply),
  );
}
