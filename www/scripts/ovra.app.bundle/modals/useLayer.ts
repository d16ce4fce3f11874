import { useEffectEvent, useLayoutEffect } from 'react';
import { openLayer } from './openLayers';

/** Makes the component a layer above the page: while it exists, the back button and Escape ask it to close. */
export function useLayer(onRequestClose?: () => void): void {
  const requestClose = useEffectEvent(() => onRequestClose?.());
  useLayoutEffect(() => openLayer(() => requestClose()), []);
}
