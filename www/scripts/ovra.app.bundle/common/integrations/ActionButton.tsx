import { getSensorActionString } from '../../libs/securityIntegrations/sensorTexts';
import type { SensorRequest } from '../../types/SecurityIntegrations';
import { TextButton } from '../buttons/TextButton';
import { MenuItem } from '../components/menus/MenuItem';
import { nameControl } from './nameControl';
import styles from './SensorActions.module.css';
import { useSensorAction } from './useSensorAction';

/** A button that has a sensor do something. */
export function ActionButton(request: SensorRequest) {
  const name = getSensorActionString(request.sensor.type, request.action);
  return (
    <TextButton
      {...useSensorAction(request)}
      label={nameControl(name, request.sensor)}
      className={styles.button}
    >
      {name}
    </TextButton>
  );
}

type ActionMenuItemProps = SensorRequest & {
  /** What the row says, unless that is the name of the action. */
  text?: string;
};

/** The same as a row of a menu. */
export function ActionMenuItem({ text, ...request }: ActionMenuItemProps) {
  const name = text ?? getSensorActionString(request.sensor.type, request.action);
  return (
    <MenuItem {...useSensorAction(request)} aria-label={nameControl(name, request.sensor)}>
      {name}
    </MenuItem>
  );
}
