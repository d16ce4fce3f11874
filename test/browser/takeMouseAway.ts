import { cdp } from 'vitest/browser';

/** Not among the commands that the type of `cdp` knows. */
type Session = {
  send(
    method: 'Input.dispatchMouseEvent',
    input: { type: 'mouseMoved'; x: number; y: number },
  ): Promise<unknown>;
};

/** The mouse is where the test file before has left it, and what lies there now may keep still beneath it. */
export async function takeMouseAway(): Promise<void> {
  const outside = { x: -10, y: -10 };
  await (cdp() as unknown as Session).send('Input.dispatchMouseEvent', { type: 'mouseMoved', ...outside });
}
