/*
 * Draws the same line of text once for each colour variable listed, so that the colours can be
 * compared.
 */
import type { Exhibit } from '../Exhibit';
import { Sample } from '../Sample';
import { Samples } from '../Samples';

/**
 * Each name goes into var() as it stands, so it needs its leading dashes.
 */
const TEXTS = [
  '--text',
  '--text-secondary',
  '--text-accent',
  '--text-error',
  '--text-good',
  '--text-attention',
];

const Show = () => (
  <Samples title="Text on a page">
    {TEXTS.map((name) => (
      <Sample key={name} name={name}>
        <p style={{ color: `var(${name})` }}>Loading Dock, Recorder 1</p>
      </Sample>
    ))}
  </Samples>
);

export default { title: 'Colours', Show } satisfies Exhibit;
