/** Will play the tours of the live and the video-push panels. */
export class TourManager {
  cleanup(): void {
    // It holds nothing yet.
  }
}
