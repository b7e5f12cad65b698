export { openProgress, saveWithProgress, showWatchlists, tryAgain } from './save-progress'
