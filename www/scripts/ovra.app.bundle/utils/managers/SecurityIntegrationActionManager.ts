/** Will send what the user asks of a door or a zone, once its device is logged in to. */
export class SecurityIntegrationActionManager {
  cleanup(): void {
    // It holds nothing yet.
  }
}
