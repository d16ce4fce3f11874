/**
 * One piece of the kit with all its cases, as the default export of a file in `exhibits/`. The page loads anew for each, so
 * none has to clear up.
 */
export type Exhibit = { title: string; show: (place: HTMLElement) => void };
