import type { RecorderMap } from '../../../api-v2/video/RecorderMap';
import { ownId } from '../../core/ownId';

/** Whether two lists have the same things at the same places of a map. New pins belong to a new picture. */
export const isSamePlan = (one: RecorderMap, other: RecorderMap): boolean =>
  describe(one) === describe(other);

/** Without the sessions, of which each log-in brings another one. */
const describe = ({ items }: RecorderMap): string =>
  JSON.stringify(items.map(({ serverId, ...info }) => ({ ...info, id: ownId(info.id) })));
