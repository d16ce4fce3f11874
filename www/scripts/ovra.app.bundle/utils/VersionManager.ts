/** Not built yet. */
export class VersionManager {
  cleanup(): void {
    // It holds nothing yet.
  }
}
