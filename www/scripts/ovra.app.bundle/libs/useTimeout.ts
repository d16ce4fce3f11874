import { useEffect, useEffectEvent } from 'react';

/**
 * Calls back when `subject` has been the very same for so many milliseconds. Another subject gets the whole time
 * again; without a subject, or without a time, nothing is called.
 */
export function useTimeout<Subject extends object | symbol>(
  subject: Subject | undefined,
  milliseconds: number | undefined,
  onTimeout: (subject: Subject) => void,
): void {
  const end = useEffectEvent(onTimeout);
  useEffect(() => {
    if (!subject || milliseconds === undefined) return;
    const timer = setTimeout(() => end(subject), milliseconds);
    return () => clearTimeout(timer);
  }, [subject, milliseconds]);
}
