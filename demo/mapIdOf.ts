/** Maps of several recorders come in one list, so each is named by its recorder's log-in as well. */
export const mapIdOf = (s: string, id: number): string => `${s}_${id}`;
