import * as KZWEB2 from '../../api-v2';
import { getServerKey, getServiceKey } from './StoreUtils';

/** What calls are made to. */
export type Source = KZWEB2.Service | KZWEB2.Server;

/** A recorder with its web service, or a web service alone. */
export const withOwner = (source: Source): Source[] =>
  source instanceof KZWEB2.Server ? [source, source.service] : [source];

export const getSourceKey = (source: Source): string =>
  source instanceof KZWEB2.Server ? getServerKey(source) : getServiceKey(source);
