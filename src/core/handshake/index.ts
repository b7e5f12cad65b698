export { PreHandShake } from './pre-handshake'
