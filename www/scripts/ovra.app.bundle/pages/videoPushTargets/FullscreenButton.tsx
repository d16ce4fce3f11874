/*
 * Draws the icon button that asks one target for full screen through sendFullScreen. The label
 * contains the target's name, so that the buttons of several rows can be told apart, and the
 * caller decides when it is disabled.
 */
import type * as KZWEB2 from '../../../api-v2';
import { IconButton } from '../../common/buttons/IconButton';
import { Icon } from '../../common/icons/Icon';
import { Icons } from '../../common/icons/Icons';
import { formatString } from '../../libs/UiUtils';
import { sendFullScreen } from './sendContent';

type FullscreenButtonProps = { target: KZWEB2.VideoPushTarget; disabled: boolean };

/** Has a display fill its screen with video. */
export const FullscreenButton = ({ target, disabled }: FullscreenButtonProps) => (
  <IconButton
    label={formatString(KZ._('Full Screen on {0}'), [target.name])}
    disabled={disabled}
    onTap={() => sendFullScreen(target)}
  >
    <Icon icon={Icons.zoomOut} />
  </IconButton>
);
