import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import type { ContainerState } from './ContainerState';

/** The content area of the page, in pixels. */
export type CommonState = { top: number; left: number; width: number; height: number };

/** Width and height are 0 until the page frame has measured them. */
const initialState: CommonState = { top: 0, left: 0, width: 0, height: 0 };

const common = createSlice({
  name: 'common',
  initialState,
  reducers: {
    setPageDimensions: {
      prepare: ({ top, left, width, height }: CommonState) => ({ payload: { top, left, width, height } }),
      reducer: (_state, { payload }: PayloadAction<CommonState>) => payload,
    },
  },
});

export default common.reducer;
export const { setPageDimensions } = common.actions;
export const getPageDimensions = ({ common }: ContainerState): CommonState => common;
