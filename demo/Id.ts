/** Of a recorder or a camera, as clients know it. */
export type Id = string | number;
