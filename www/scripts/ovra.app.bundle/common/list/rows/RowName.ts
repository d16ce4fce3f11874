import { createContext } from 'react';

/** The id that the name of a row has in the document: keys lead there, and what stands beside it refers to it. */
export const RowName = createContext<string | undefined>(undefined);
