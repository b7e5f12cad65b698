export { behave, behaveAsUsual, type Behaviour } from './behaviour'
export { messages, mountMessages, type EventKind, type Switch } from './message-socket'
export { feed, mountFeed } from './server'
