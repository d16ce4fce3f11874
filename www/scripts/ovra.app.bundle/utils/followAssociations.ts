import { joinStates, type LinkState } from '@brinmoor/chain';
import { LIFETIME, renewWhileShown } from '@brinmoor/chain/renewWhileShown';
import { askAs, getWish } from '@brinmoor/chain/wish';
import type * as KZWEB2 from '../../api-v2';
import AssociationActions, { itemsOf } from '../actions/AssociationActions';
import { getListing, getListingState } from '../actions/listings';
import { runLater } from '../libs/flux/runLater';
import { RequestStatusTypes } from '../libs/RequestStatusTypes';
import AssociationStore from '../stores/AssociationStore';
import { repeat } from './repeat';

const { notRequested, pending, succeeded, failed } = RequestStatusTypes;

/**
 * Has the recorder tell what belongs with each of its cameras, and asks again for what it fails to tell, or tells no longer,
 * until the returned function is called.
 *
 * @param isSearch whether one of many cameras is looked for. Most have nothing, and are believed at once.
 */
export function followAssociations(cameras: readonly KZWEB2.Camera[], isSearch = false): () => void {
  const [first] = cameras;
  if (!first) return () => {};
  const getWanted = (camera: KZWEB2.Camera) =>
    isSearch && !AssociationStore.getAssociation(camera)?.items.length && getState(camera) === 'doubted'
      ? 'known'
      : getState(camera);
  const ask = (...states: readonly LinkState[]) => {
    for (const camera of cameras) {
      if (states.includes(getWanted(camera))) AssociationActions.retrieveAssociation(camera);
    }
  };
  const repetition = repeat(
    first.server,
    () => joinStates(cameras.map(getWanted)),
    () => ask('failed', 'doubted', 'missed'),
  );

  let isWanted = true;
  const look = (...states: readonly LinkState[]) =>
    runLater(() => {
      if (!isWanted) return;
      ask(...states);
      repetition.follow();
    });
  // Each log-in to the recorder makes all of them unasked again.
  const unsubscribe = AssociationStore.listen(() => look('notAsked'));
  look('notAsked', 'failed');
  return () => {
    isWanted = false;
    unsubscribe();
    repetition.stop();
  };
}

/**
 * Asks once more for what is known of cameras, until the returned function is called: somebody may have changed it on the recorder.
 *
 * @param others hundreds, perhaps. Of these, only what has grown old is asked for.
 */
export function renewAssociations(
  cameras: readonly KZWEB2.Camera[],
  others: readonly KZWEB2.Camera[],
): () => void {
  let isOver = false;
  const isWanted = () => !isOver;
  const listingOf = (camera: KZWEB2.Camera) => getListing(camera.server, itemsOf(camera));
  const getKnown = () =>
    [...cameras, ...others.filter((camera) => listingOf(camera).age >= LIFETIME)]
      .filter((camera) => isWanted() && AssociationStore.getRequestState(camera) === succeeded)
      .map((camera) => ({
        listing: listingOf(camera),
        renew: () =>
          new Promise<boolean>((onAnswer) =>
            askAs({ ...getWish(), isWanted }, () => AssociationActions.retrieveAssociation(camera, onAnswer)),
          ),
      }));
  runLater(() => renewWhileShown(getKnown)());
  return () => {
    isOver = true;
  };
}

function getState(camera: KZWEB2.Camera): LinkState {
  switch (AssociationStore.getRequestState(camera)) {
    case notRequested:
      return 'notAsked';
    case pending:
      return 'asking';
    case failed:
      return 'failed';
    default:
      return getListingState(camera.server, itemsOf(camera));
  }
}

/** How far a recorder has come with telling what belongs with cameras. */
export function getAssociationState(cameras: readonly KZWEB2.Camera[]): 'asking' | 'failed' | 'known' {
  const states = cameras.map(getState);
  if (states.some((state) => state === 'notAsked' || state === 'asking')) return 'asking';
  return states.includes('failed') ? 'failed' : 'known';
}
