import UiStateActions from '../../../actions/UiStateActions';
import { ListTypes } from '../../../libs/ListTypes';
import { stateContainer } from '../../../stores/container';
import { filterList } from '../../../stores/container/list';
import { SERVER_LIST_ID } from './serverListId';

/** Gives up the filter text and the selection of the list. Old ones would hide what was just added. */
export function showAllServers(): void {
  stateContainer.dispatch(filterList(SERVER_LIST_ID, ''));
  UiStateActions.setListSelection({ id: SERVER_LIST_ID, selected: ListTypes.all });
}
