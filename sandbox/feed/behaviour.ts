import { ticker } from '../market/ticker'

/** How the broadcast server behaves; tests change it to see what an app makes of a bad day. */
const usual = {
  /** Whether prices travel as text, as binary records, or as both in turn. */
  form: 'mixed' as 'mixed' | 'text' | 'binary',
  /** Frames are cut and joined at random places, as slow networks do. */
  ragged: false,
  /** Listens, and says nothing any more. */
  silent: false,
  compressed: true,
  /** For each scrip; 0 stops the market's own movement. */
  updatesPerSecond: 1,
}

export type Behaviour = typeof usual
export const behaviour: Behaviour = { ...usual }

export function behave(changes: Partial<Behaviour>): void {
  Object.assign(behaviour, changes)
  ticker.setRate(behaviour.updatesPerSecond)
}
export const behaveAsUsual = (): void => behave(usual)
