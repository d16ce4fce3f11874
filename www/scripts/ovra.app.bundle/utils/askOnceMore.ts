import type * as KZWEB2 from '../../api-v2';
import { isKnownEmpty } from '../actions/listings';
import { runLater } from '../libs/flux/runLater';
import type { CallReference } from '../stores/APIFetchStore';
import { getConnectedServers } from '../stores/aggregators/Server';

/** The action that asks a recorder for a list. */
export type ListCall = CallReference & ((server: KZWEB2.Server) => void);

/** Asks each recorder that had nothing to list so far: nobody does by themselves, and the user has just come to look. */
export const askOnceMore = (call: ListCall): void =>
  runLater(() => {
    for (const server of getConnectedServers()) if (isKnownEmpty(server, call)) call(server);
  });
