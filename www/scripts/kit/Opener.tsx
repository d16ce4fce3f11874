import { type ReactNode, useState } from 'react';
import { TextButton } from '../ovra.app.bundle/common/buttons/TextButton';

type OpenerProps = { name?: string; children: (close: () => void) => ReactNode };

/** A button for what covers the window: shows it on a tap, until it asks to be closed. */
export function Opener({ name = 'Open', children }: OpenerProps) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <TextButton onTap={() => setOpen(true)}>{name}</TextButton>
      {isOpen && children(() => setOpen(false))}
    </>
  );
}
