const known = new Map<string, number>();

/** How many widths are remembered: more than panels have texts. */
const MEMORY = 200;

type Font = { readonly style: string; readonly weight: string; readonly family: string };

/**
 * How wide a text over a picture is, in font sizes. The page itself has to say it, since browsers may draw all text larger than the
 * style sheet wants. All digits count as one that is as wide as any, so that a clock is measured once.
 */
export function measureText(text: string, { style, weight, family }: Font): number {
  const wide = text.replace(/\d/g, '0');
  const font = `${style} ${weight} 100px ${family}`;
  const key = `${font}/${wide}`;
  const measured = known.get(key);
  if (measured !== undefined) return measured;
  const sample = document.createElement('span');
  Object.assign(sample.style, { position: 'absolute', whiteSpace: 'pre', font });
  sample.textContent = wide;
  document.body.append(sample);
  const width = sample.getBoundingClientRect().width / 100;
  sample.remove();
  if (known.size >= MEMORY) known.clear();
  known.set(key, width);
  return width;
}
