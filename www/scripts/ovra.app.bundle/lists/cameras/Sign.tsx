import { ListIcon } from '../../common/list/ListIcon';

type SignProps = {
  icon: string;
  /** What it says to those who don't see it. */
  meaning: string;
  className?: string;
};

/** A glyph that says something by itself. */
export const Sign = ({ icon, meaning, className }: SignProps) => (
  <span role="img" aria-label={meaning} className={className}>
    <ListIcon icon={icon} />
  </span>
);
