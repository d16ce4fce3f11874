type Callbacks = { import?: (address: string) => void; importContent?: (text: string) => void };

/** Not built yet. */
export class UrlManager {
  constructor(readonly callbacks: Callbacks) {}

  cleanup(): void {
    // It holds nothing yet.
  }
}
