import { type Details, flagOf, idOf, listOf, needed, numberOf, recordOf, textOf } from '../request/reading';
import type { Server } from '../Server';
import type { Camera } from '../video';
import { Association, AssociationItem } from './Association';
import { fontMembers, readFont } from './readFont';

const itemRecord = recordOf({
  id: needed(idOf),
  type: numberOf,
  position: numberOf,
  statusOnly: flagOf,
  extra: numberOf,
});

export const associationMembers = {
  ...fontMembers,
  guid: textOf,
  items: listOf(itemRecord),
  label: numberOf,
  overlayStyle: numberOf,
  position: numberOf,
  backgroundColor: numberOf,
  opacity: numberOf,
};

/** @param camera null in a list, where `cameraId` names it */
export const readAssociation = (
  details: Details<typeof associationMembers>,
  server: Server,
  camera: Camera | null,
): Association =>
  new Association(
    server,
    camera,
    details.guid,
    details.items?.map(
      ({ id, type, position, statusOnly, extra }) =>
        new AssociationItem(id, type, position, statusOnly, extra),
    ),
    details.label,
    details.overlayStyle,
    details.position,
    details.backgroundColor,
    details.opacity,
    readFont(details),
  );
