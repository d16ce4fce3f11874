export { runLater } from '@brinmoor/chain/runLater';
