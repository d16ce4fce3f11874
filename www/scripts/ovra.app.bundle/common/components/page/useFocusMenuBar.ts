import { useEffect, useState } from 'react';
import PanelActions from '../../../actions/PanelActions';
import { UxConstants } from '../../../libs/UxConstants';

/**
 * Whether the tool bar lies over the picture of the focused camera, and a function that shows or hides it. It goes by
 * itself after a while, and what belongs to the camera comes and goes with it.
 * @param isOverPicture whether there is such a camera: the next one starts without the bar of the last
 */
export function useFocusMenuBar(isOverPicture: boolean): [isShown: boolean, toggle: () => void] {
  const [isShown, setIsShown] = useState(false);
  if (isShown && !isOverPicture) setIsShown(false);
  useEffect(() => {
    PanelActions.setShowAssociationBar.defer(isShown);
    if (!isShown) return;
    const timer = setTimeout(() => setIsShown(false), UxConstants.timeout.slowest);
    return () => clearTimeout(timer);
  }, [isShown]);
  return [isShown, () => setIsShown((wasShown) => !wasShown)];
}
