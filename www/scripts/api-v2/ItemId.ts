/** The id of a camera, device or other item. Recorders send numbers or texts: compare ids as text. */
export type ItemId = string | number;
