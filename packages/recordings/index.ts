export { countWhile } from './countWhile';
export { joinSpans, type Spanning, Stretches } from './Stretches';
