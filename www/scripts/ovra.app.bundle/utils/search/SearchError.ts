/** Why a search has failed, in words for the user. */
export class SearchError extends Error {}
