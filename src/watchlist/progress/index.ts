export { saveWithProgress, showWatchlists, tryAgain } from './save-progress'
