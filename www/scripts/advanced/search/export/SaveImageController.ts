/** Saves the picture that a panel shows. */
export class SaveImageController {}
