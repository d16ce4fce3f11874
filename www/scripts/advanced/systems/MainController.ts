/** Connects the client to the web service that has served the page, and to its systems. Published as `main`. */
export class MainController {
  constructor(readonly config: { resourceKey: string }) {}
}
