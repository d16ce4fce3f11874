/** Titles the document, and announces changes of the window's size. Published as `window`. */
export class WindowWidget {}
