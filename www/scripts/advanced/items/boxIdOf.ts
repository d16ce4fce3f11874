import type { Trigger } from '../../api-v2/events/Trigger';

/** By this id scripts of host pages know the boxes that tell whether the user holds a soft trigger on. */
export const boxIdOf = ({ id, server }: Trigger): string => `trig-${id}-${server.id}`;
