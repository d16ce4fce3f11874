import { Icons } from '../../common/icons/Icons';
import { digitalPtzTypes } from '../../types/PtzTypes';
import { PtzButton, type PtzButtonProps } from './PtzButton';

/** Shows and hides the pad that turns a camera. */
export const MechanicalPtzButton = (props: PtzButtonProps) => (
  <PtzButton {...props} icon={Icons.ptz} title={props.active ? KZ._('Disable PTZ') : KZ._('Enable PTZ')} />
);

// Each of these switches between the round picture of a fisheye camera and one way to straighten it.

export const DewarpButton = (props: PtzButtonProps) => (
  <PtzButton
    {...props}
    type={digitalPtzTypes.dewarp}
    icon={props.active ? Icons.digitalPtzNormal : Icons.digitalPtzDewarp}
    title={props.active ? KZ._('Disable Dewarp') : KZ._('Enable Dewarp')}
  />
);

export const PanoramaButton = (props: PtzButtonProps) => (
  <PtzButton
    {...props}
    type={digitalPtzTypes.panorama}
    icon={Icons.digitalPtzPanorama}
    title={props.active ? KZ._('Disable Panorama') : KZ._('Enable Panorama')}
  />
);

export const DualViewButton = (props: PtzButtonProps) => (
  <PtzButton
    {...props}
    type={digitalPtzTypes.dualView}
    icon={Icons.digitalPtzDualView}
    title={props.active ? KZ._('Disable Dual View') : KZ._('Enable Dual View')}
  />
);
