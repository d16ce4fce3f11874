/** Why a search has failed, in words for the user. */
export class SearchError extends Error {}

/** The same where nothing but a person can change it. */
export class SearchRefusal extends SearchError {}
