import type { ReactNode } from 'react';
import type { Option } from '../../types/Option';

/** Makes the row of one option in a dialog. The row calls `choose` with the option's key. */
export type RenderOption<Entry extends Option> = (
  option: Entry,
  isSelected: boolean,
  choose: (key: Entry['key']) => void,
) => ReactNode;
