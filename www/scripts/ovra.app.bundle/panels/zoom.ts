/** What only a panel needs whose picture is enlarged, or can be. It comes by `import()`, after the first picture. */
export { keepZoom } from './keepZoom';
export { watchZoom } from './watchZoom';
