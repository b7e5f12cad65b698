import type { Instrument } from '../market/instrument'
import { instruments } from '../market/instruments'
import { ticker } from '../market/ticker'

/** What one client wants to hear of one kind: whole quotes, last prices or depth. */
export class Subscriptions {
  private readonly held = new Set<Instrument>()

  /** Returns the instrument when it exists, whether it was held already or not: each request is answered at once. */
  add(segmentId: number, token: string): Instrument | undefined {
    const instrument = instruments.find(segmentId, token)
    if (instrument && !this.held.has(instrument)) {
      this.held.add(instrument)
      ticker.watch(instrument)
    }
    return instrument
  }

  remove(segmentId: number, token: string): void {
    for (const instrument of this.held)
      if (instrument.nSegmentId === segmentId && String(instrument.nToken) === token) this.drop(instrument)
  }

  clear(): void {
    this.held.forEach((instrument) => this.drop(instrument))
  }

  has = (instrument: Instrument): boolean => this.held.has(instrument)

  get all(): readonly Instrument[] {
    return [...this.held]
  }

  private drop(instrument: Instrument): void {
    if (this.held.delete(instrument)) ticker.release(instrument)
  }
}
