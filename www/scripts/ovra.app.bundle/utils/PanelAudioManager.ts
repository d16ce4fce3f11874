/** Not built yet. */
export class PanelAudioManager {
  cleanup(): void {
    // It holds nothing yet.
  }
}
