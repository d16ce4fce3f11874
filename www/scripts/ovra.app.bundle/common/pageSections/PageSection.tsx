import type { ReactNode } from 'react';
import { Header } from './Header';

type PageSectionProps = {
  /** Translated or not. */
  header?: string;
  children?: ReactNode;
  className?: string;
};

/** A group of rows on a page of settings. */
export function PageSection({ header, children, className }: PageSectionProps) {
  return (
    <section className={className}>
      {header && <Header>{KZ._(header)}</Header>}
      {children}
    </section>
  );
}
