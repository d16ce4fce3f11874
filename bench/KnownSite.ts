/** A web service as an earlier run has left it: where it is, and the ids of its recorders, all of them in use. */
export type KnownSite = { url: string; recorders: readonly string[] };
