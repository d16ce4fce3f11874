import { createContext } from 'react';

/** The id of the list around a component, for what depends on the user's choices for that list. */
export const ListId = createContext('');
