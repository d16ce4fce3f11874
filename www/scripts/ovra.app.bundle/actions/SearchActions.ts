import type { Clock } from '@brinmoor/recordings';
import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import type { RequestStatusType } from '../libs/RequestStatusTypes';
import type { ArchiveMetadata } from '../libs/search/ArchiveMetadata';
import { keepOwnCopies, limitToOneSearch } from '../libs/search/limitToOneSearch';
import type { Metadata } from '../libs/search/Metadata';
import type { ArchiveCamera } from '../types/ArchiveCamera';
import type { ArchiveTarget } from '../types/ArchiveTarget';
import type { Camera } from '../types/Camera';
import { isCamera, type SearchItem } from '../types/SearchItem';
import { isSearchSessionOpen } from './searchSessions';
import { withoutMissing } from './withoutMissing';

/** What is searched, and in which span. All dates are instants. */
export type SearchRequest = {
  /** Of one recorder, in the order in which they are shown. */
  items: readonly SearchItem[];
  start: Date;
  end: Date;
  /** Where playback begins, in place of the start. */
  playFrom?: Date;
  /** By which the user reads its times; without one, that of this device. */
  clock?: Clock;
  /** Of the pictures, 1 to 10. */
  quality?: number;
  /** The cloud that is searched as well. */
  archiveTarget?: ArchiveTarget;
  /** Set where the cloud is asked only if the recorder has nothing. */
  prefersRecorder?: boolean;
  /** Set for what widens the span of the search that is there. */
  isContinousSearch?: boolean;
  /** Set for what takes the place of the search that is there, for the same items, once it has answered. */
  isSuccessor?: boolean;
  /** Set where the recorder is still writing what comes after a time: the search waits until there is more, or none can come. */
  follows?: Date;
  /** Where to look for something to play, if there is nothing where playback begins. */
  reach?: SearchReach;
};

/** Whether it begins anew, and not from the search that is there. */
export const isNewSearch = ({ isContinousSearch, isSuccessor }: SearchRequest): boolean =>
  !isContinousSearch && !isSuccessor;

/** `everywhere`: where it is nearest. `within`: only in the span that was asked for. */
export type SearchReach = 'everywhere' | 'later' | 'earlier' | 'within';

/** `isReduced` says that not all of what was asked for can be searched at once. */
export type StartedSearch = SearchRequest & { isReduced?: boolean };

/** What came of a request. */
export type SearchResult = Omit<
  SearchRequest,
  'clock' | 'playFrom' | 'prefersRecorder' | 'follows' | 'reach'
> & {
  /** The digital-PTZ views that were made anew within this search, by the camera that was searched. */
  digitalPtz: ReadonlyMap<KZWEB2.Camera, Camera>;
  nvr: { metadata: KZWEB2.Metadata | null; search: KZWEB2.Search | null };
  cloudArchive: {
    success: boolean;
    /** The copies for which there was no answer. It is asked for them again. */
    unanswered: readonly ArchiveCamera[];
    /** Those of which it refuses to tell. It is asked no more. */
    refused: readonly ArchiveCamera[];
    /** By the id of the cloud camera. */
    metadata: Readonly<Record<string, ArchiveMetadata>> | null;
    target: ArchiveTarget | null;
    /** The cloud's own ids, by what it takes for the address of each camera. */
    macToIdMap: ReadonlyMap<string, string> | null;
  };
  /** Both of them in one model. Whoever searches builds it, so that the first page needn't load how. */
  model: Metadata;
  nvrHasResults: boolean;
  cloudHasResults: boolean;
};

/** @see SearchActionSet.searchReopened */
export type ReopenedSearch = {
  /** Of the span that was searched. */
  start: Date;
  /** Holds nothing where the recorder has only now answered. */
  former: SearchResult['nvr'];
  /** What it has told in that case. */
  model?: Metadata;
  search: KZWEB2.Search;
  metadata: KZWEB2.Metadata;
};

export type LegacySeek = { time: Date; end: Date; items: readonly SearchItem[] };

export type CheckedSearch = {
  search: KZWEB2.Search;
  response: KZWEB2.ResponseStatus;
  /** Missing when it couldn't be had. */
  status?: KZWEB2.SearchStatus;
};

/** What can happen to the search for recorded video. */
class SearchActionSet {
  /**
   * Searches the recordings; one of the three actions below tells what came of it. Cameras are changed in place: they
   * lose the children that a search can't play.
   */
  getSearch(request: SearchRequest): StartedSearch {
    const items = request.isContinousSearch
      ? request.items // finds more of what is there
      : limitToOneSearch(withoutMissing(request.items));
    items.filter(isCamera).forEach(keepOwnCopies);
    return items.length === request.items.length ? request : { ...request, items, isReduced: true };
  }

  searchRetrieved(result: SearchResult) {
    return result;
  }

  /** Tells what a cloud archive has that hadn't answered in time, or had failed. */
  archiveRetrieved(model: Metadata) {
    return model;
  }

  /** Tells why the last attempt has failed. What was found before can still be played. */
  searchFailed(reason: string) {
    return reason;
  }

  /** Tells that one of the recorder searches was opened anew, as after a new log-in, or for the first time after a silence. */
  searchReopened(reopened: ReopenedSearch) {
    return reopened;
  }

  /** Tells that nothing can be played, as far as the search was widened. */
  searchTimedOut() {
    return {};
  }

  /** Asks how far the recorder has come in handing over what was found. */
  getStatus(search: KZWEB2.Search | null) {
    search?.getStatus((response, status) => {
      if (!isSearchSessionOpen(search)) return; // nobody wants to hear of a search that has ended
      const { getStatusSuccess, getStatusFailure } = SearchActions;
      const report = response.success ? getStatusSuccess : getStatusFailure;
      report({ search, response, status });
    });
    return search ?? undefined;
  }

  getStatusSuccess(checked: CheckedSearch) {
    return checked;
  }

  getStatusFailure(checked: CheckedSearch) {
    return checked;
  }

  /** Has an older web service begin anew at another time, since it can't be asked for a picture by its time. */
  seekLegacySearch(seek: LegacySeek) {
    return seek;
  }

  seekLegacySearchSuccess(search: KZWEB2.Search) {
    return search;
  }

  seekLegacySearchError() {
    return {};
  }

  clearSearch() {
    return {};
  }

  /** Tells where playback stands. */
  setTime(time: Date) {
    return time;
  }

  /** Shows or hides the timeline and the playback buttons. */
  setMetadataDisplay(isShown: boolean) {
    return isShown;
  }

  /** Of the recorder searches that make up this one, plays another. */
  setSearch(search: KZWEB2.Search | null) {
    return search;
  }

  setSearchRequestState(state: RequestStatusType) {
    return state;
  }

  /** Begins or ends the quick drag through the recording, for which all players stand still. */
  setSpeedSearch(isActive: boolean) {
    return isActive;
  }

  setSpeedSearchTime(time: Date) {
    return time;
  }

  clearWarningMessage() {
    return {};
  }

  clearErrorMessage() {
    return {};
  }
}

const SearchActions = appFlux.createActions(SearchActionSet, 'SearchActions');
export default SearchActions;
