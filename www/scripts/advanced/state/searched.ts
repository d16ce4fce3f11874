import type * as KZWEB2 from '../../api-v2';
import type { SearchedInputs } from '../core/records';
import { state } from './state';

/** What is searched now, in the present kind of search. */
export const getSearched = (): {
  cameras: SearchedInputs<KZWEB2.Camera>;
  audio: SearchedInputs<KZWEB2.AudioDevice>;
} => ({ cameras: state.searched.cameras[state.searched.kind], audio: state.searched.audio });

export const selectedOf = <Input extends KZWEB2.Camera | KZWEB2.AudioDevice>({
  items,
  areSelected,
}: SearchedInputs<Input>): Input[] => items.filter((_, index) => areSelected[index]);
