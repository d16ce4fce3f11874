/** The local time of day, such as "15:42:07". */
export const clockText = (time: number): string => new Date(time).toTimeString().slice(0, 8);
