/** Exports a stretch of recordings, and hands over the file. */
export class VideoExportController {}
