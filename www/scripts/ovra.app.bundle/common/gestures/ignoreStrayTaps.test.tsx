import { useState } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from '../../../../../test/browser/render';
import { HammerTapWrapper } from './HammerTapWrapper';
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

function Switch() {
  const [isOn, setIsOn] = useState(false);
  return (
    <button type="button" role="switch" aria-checked={isOn} onClick={() => setIsOn(!isOn)}>
      Recorder
    </button>
  );
}

function Test() {
  const [isRunning, setIsRunning] = useState(false);
  return (
    <button type="button" onClick={() => setIsRunning(!isRunning)}>
      {isRunning ? 'Please wait' : 'Next'}
    </button>
  );
}

test('a double click takes nothing back, and whoever clicks once more does', async () => {
  onTestFinished(ignoreStrayTaps());
  render(
    <>
      <Switch />
      <Test />
    </>,
  );
  const toggle = page.getByRole('switch');
  await toggle.dblClick();
  await expect.element(toggle).toBeChecked();
  const button = page.getByRole('button');
  await button.dblClick();
  await expect.element(button).toHaveTextContent('Please wait');
  await button.click();
  await expect.element(button).toHaveTextContent('Next');
  await toggle.tripleClick();
  await expect.element(toggle).toBeChecked();
});

function Messages() {
  const [messages, setMessages] = useState(['first', 'second', 'third']);
  const dismiss = (gone: string) => setMessages(messages.filter((message) => message !== gone));
  return messages.map((message) => (
    <li key={message}>
      <button type="button" onClick={() => dismiss(message)}>
        Dismiss
      </button>
    </li>
  ));
}

test('a double click dismisses one message, and not the next one, which has moved up', async () => {
  onTestFinished(ignoreStrayTaps());
  render(<Messages />);
  const buttons = page.getByRole('button');
  await buttons.first().dblClick();
  expect(buttons.elements()).toHaveLength(2);
});

function SearchThenPicture({ onTap }: { onTap: () => void }) {
  const [isFound, setIsFound] = useState(false);
  const find = () => setIsFound(true);
  return (
    <HammerTapWrapper onTap={isFound ? onTap : undefined}>
      <div>
        {isFound ? (
          'Picture'
        ) : (
          <button type="button" onClick={find}>
            Search
          </button>
        )}
      </div>
    </HammerTapWrapper>
  );
}

test('a double click on a button is no tap on a picture that takes its place', async () => {
  onTestFinished(ignoreStrayTaps());
  const onTap = vi.fn();
  render(<SearchThenPicture onTap={onTap} />);
  await page.getByRole('button').dblClick();
  const picture = page.getByText('Picture');
  await expect.element(picture).toBeVisible();
  expect(onTap).not.toHaveBeenCalled();
  await picture.click({ position: { x: 200, y: 5 } }); // elsewhere, so that it is no third click
  expect(onTap).toHaveBeenCalledOnce();
});
