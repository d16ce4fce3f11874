import { useState } from 'react';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { render } from '../../../../../test/browser/render';
import { ignoreStrayTaps } from './ignoreStrayTaps';

/** Shows one button after the other, always in the same place. */
function Steps({ names }: { names: readonly string[] }) {
  const [step, setStep] = useState(0);
  return (
    <button key={step} type="button" style={{ width: 100 }} onClick={() => setStep(step + 1)}>
      {names[step]}
    </button>
  );
}

test.each([
  { names: ['Save', 'Delete', 'Nothing'], shown: 'Delete' },
  { names: ['Back', 'Back', 'First page'], shown: 'First page' },
])('a double click on $names.0 leads to $shown', async ({ names, shown }) => {
  onTestFinished(ignoreStrayTaps());
  render(<Steps names={names} />);
  const button = page.getByRole('button');
  await button.dblClick();
  await expect.element(button).toHaveTextContent(shown);
  await button.click();
  await expect.element(button).not.toHaveTextContent(shown);
});
