export { logOff } from '../../session/log-off'
