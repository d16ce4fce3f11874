type FocusGuardProps = { onFocus: () => void };

/** Stands at an end of what Tab must not leave: whoever comes by is sent to the other end. */
export const FocusGuard = ({ onFocus }: FocusGuardProps) => (
  // biome-ignore lint/a11y: nobody stays here, so there is nothing to read out
  <span style={{ position: 'fixed' }} tabIndex={0} aria-hidden="true" onFocus={onFocus} />
);
