import type { ComponentType } from 'react';

/** One page of the kit: a family of widgets. The default export of a file in `exhibits/`. */
export type Exhibit = { title: string; Show: ComponentType };
