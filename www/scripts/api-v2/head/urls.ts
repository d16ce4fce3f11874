/** The paths of all operations, by their names. */
export * as urls from './paths';
