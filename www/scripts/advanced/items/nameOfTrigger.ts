import type { Trigger } from '../../api-v2/events/Trigger';

/** A soft trigger may have no name, and then it is known by its number. */
export const nameOfTrigger = ({ name, id }: Trigger): string => name || `Input-${id}`;
