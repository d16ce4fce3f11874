import { onFirstSearch } from '../onFirstSearch';

/** Saves the picture of a camera at which a search rests. It begins its work with the first search. */
export class SaveImageController {
  constructor() {
    onFirstSearch(({ ImageSaver }) => new ImageSaver());
  }
}
