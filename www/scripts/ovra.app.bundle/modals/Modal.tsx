import { type ReactNode, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import ModalActions from '../actions/ModalActions';
import { generateShortId } from '../libs/GeneralUtils';
import type { ModalContent } from '../types/ModalData';
import { useKeptOwner } from './KeepOwner';

type ModalProps = {
  /** Puts the layer where the modal stands in the page. Otherwise its content places itself. */
  anchor?: boolean;
  children?: ReactNode;
};

/** Draws its content in a layer above the whole page. Where it stands itself there is nothing to see. */
export function Modal(props: ModalProps) {
  const [id] = useState(generateShortId);
  const placeholder = useRef<HTMLSpanElement>(null);
  const describe = useEffectEvent((): ModalContent => {
    const anchor = props.anchor && placeholder.current;
    return anchor ? { id, props, anchor } : { id, props };
  });

  useKeptOwner();
  // Also runs before the modal exists, which changes nothing.
  useLayoutEffect(() => ModalActions.updateModal.defer(describe()));
  useLayoutEffect(() => {
    ModalActions.createModal.defer(describe());
    return () => ModalActions.destroyModal.defer(id);
  }, [id]);

  return <span ref={placeholder} className="modal-anchor" />;
}
