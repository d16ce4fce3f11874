/** Exports what has been searched, and hands over the files. */
export class VideoExportDialog {}
