import { useEffect } from 'react';
import { reconnectWhenNeeded } from '../reconnection/reconnectWhenNeeded';

/** Brings the connections back whenever they may have been lost, for as long as it is mounted. Draws nothing. */
export function Restore() {
  useEffect(reconnectWhenNeeded, []);
  return null;
}
