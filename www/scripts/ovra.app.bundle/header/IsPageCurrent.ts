import { createContext } from 'react';

/** Whether the page around a component is the current one, or stays drawn beneath that. */
export const IsPageCurrent = createContext(true);
