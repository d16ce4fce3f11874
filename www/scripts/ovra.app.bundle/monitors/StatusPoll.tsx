/** Not built yet. */
export const StatusPoll = () => null;
