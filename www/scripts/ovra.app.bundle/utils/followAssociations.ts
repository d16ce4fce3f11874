import type * as KZWEB2 from '../../api-v2';
import AssociationActions from '../actions/AssociationActions';
import { runLater } from '../libs/flux/runLater';
import { type RequestStatusType, RequestStatusTypes } from '../libs/RequestStatusTypes';
import AssociationStore from '../stores/AssociationStore';
import { repeat } from './repeat';

const { notRequested, pending, failed } = RequestStatusTypes;

/**
 * Has the recorder tell what belongs with each of its cameras, and asks again for what it fails to tell, until the
 * returned function is called.
 */
export function followAssociations(cameras: readonly KZWEB2.Camera[]): () => void {
  const [first] = cameras;
  if (!first) return () => {};
  const ask = (...states: readonly RequestStatusType[]) => {
    for (const camera of cameras) {
      if (states.includes(AssociationStore.getRequestState(camera))) {
        AssociationActions.retrieveAssociation(camera);
      }
    }
  };
  const repetition = repeat(
    first.server,
    () => getAssociationState(cameras),
    () => ask(failed),
  );

  let isWanted = true;
  const look = (...states: readonly RequestStatusType[]) =>
    runLater(() => {
      if (!isWanted) return;
      ask(...states);
      repetition.follow();
    });
  // Each log-in to the recorder makes all of them unasked again.
  const unsubscribe = AssociationStore.listen(() => look(notRequested));
  look(notRequested, failed);
  return () => {
    isWanted = false;
    unsubscribe();
    repetition.stop();
  };
}

/** How far a recorder has come with telling what belongs with cameras. */
export function getAssociationState(cameras: readonly KZWEB2.Camera[]): 'asking' | 'failed' | 'known' {
  const states = cameras.map(AssociationStore.getRequestState);
  if (states.some((state) => state === notRequested || state === pending)) return 'asking';
  return states.includes(failed) ? 'failed' : 'known';
}
