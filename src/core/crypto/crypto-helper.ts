export * from './triple-des-text'
export * from './handshake-key'
export * from './payload'
