import { Model } from '@/core/screen'
import type { SchemePerformance } from '@/services'
import { CDSServicesProvider, rowsOf } from '@/services/corporate-data'
import { headlineReturn } from '@/services/figures'

/** What schemes have earned, by their `text_scheme_code`. Each is asked for once, when it is first seen. */
export class FundReturns extends Model {
  mfPerformanceData = new Map<string, SchemePerformance>()
  /** The pending requests. */
  private readonly asked = new Map<string, Promise<void>>()

  /** Ends when all are there, or could not be had. */
  async load(codes: readonly string[]) {
    await Promise.allSettled(codes.filter((code) => !this.mfPerformanceData.has(code)).map(this.ask))
  }

  isLoading(code: string) {
    return this.asked.has(code)
  }

  private ask(code: string) {
    const running = this.asked.get(code)
    if (running) return running
    const asking = this.fetch(code).finally(() => this.asked.delete(code))
    this.asked.set(code, asking)
    return asking
  }

  /** A new scheme has no figures yet. */
  private async fetch(code: string) {
    const query = `?mfschemecode=${encodeURIComponent(code)}`
    const [record] = rowsOf(await CDSServicesProvider.getMFSchemePerformance(query))
    if (record) this.mfPerformanceData.set(code, record)
  }

  /** The return over the longest of the periods that say something. */
  headline(code: string) {
    const found = headlineReturn(this.mfPerformanceData.get(code))
    return found && { return_of_investment: found.percent.toFixed(1), performanceLabel: found.label }
  }
}
