import { vi } from 'vitest';

// Else each look of `expect.poll` would let a clock that a test has replaced run on: the busier the machine, the further.
vi.isFakeTimers = () => false;
