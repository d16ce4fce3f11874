import { Visit } from '../lists/Visit';

/** Shows the application on a phone that knows 2,000 sensors on 20 devices of 4 recorders. */
export const visitFactories = <Result>(
  pages: string,
  measure: (visit: Visit) => Promise<Result>,
): Promise<Result> =>
  Visit.use(Array<'factory'>(4).fill('factory'), async (visit) => {
    await visit.start(`${pages}doors/page.html`);
    return measure(visit);
  });
