import PanelActions from '../../actions/PanelActions';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import PanelStore from '../../stores/PanelStore';

const { search } = PanelGroupTypes;

/** Shows all panels of the search again. Beside others, a digital-PTZ view gives way to its camera. */
export function leaveFocus(): void {
  const focus = PanelStore.getFocusCamera(search);
  if (focus && PanelStore.getLayout(search).length > 1) {
    PanelActions.deleteDigitalPtzForSlot({ id: search, slot: focus.slot });
  }
  PanelActions.setFocusCamera({ groupId: search });
}
