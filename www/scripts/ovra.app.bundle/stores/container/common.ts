import { type ContainerChange, type ContainerState, changeOf } from './ContainerState';

/** The content area of the page, in pixels. */
export type CommonState = {
  readonly top: number;
  readonly left: number;
  readonly width: number;
  readonly height: number;
};

/** Width and height are 0 until the page frame has measured them. */
export const UNMEASURED: CommonState = { top: 0, left: 0, width: 0, height: 0 };

export const setPageDimensions = ({ top, left, width, height }: CommonState): ContainerChange =>
  changeOf('common', () => ({ top, left, width, height }));
export const getPageDimensions = ({ common }: ContainerState): CommonState => common;
