/** Shared by both pages that show the list, which therefore keeps its place, its filter and its order. */
export const SERVER_LIST_ID = 'server-list';
