import type { SchemePortfolio } from '@/services'
import type { SplitPart } from '@/ui/components'

const shown = 6

/** The dots of the sectors; every other sector has the last one. */
const sectorTones: Record<string, string> = {
  '00000006': 'accent-fill',
  '00000034': 'series',
  '00000049': 'series',
  '00000030': 'series',
  '00000026': 'buy-fill',
  '00000005': 'warn-fill',
  '00000061': 'warn-fill',
  '00000054': 'warn-fill',
  '00000032': 'series-pale',
  '00000052': 'edge',
  '00000014': 'edge',
}
const otherTone = 'faint'

const twoDecimals = (value: string | number) => (Number(value) || 0).toFixed(2)

/** How wide each block is, so that its text has room. */
const groups: Record<string, { look: SplitPart['look']; width: (percent: number) => number }> = {
  'Small Cap': { look: 'rest', width: (percent) => Math.max(percent, 24) },
  'Mid Cap': { look: 'buy', width: (percent) => Math.max(percent, 26) },
  'Large Cap': { look: 'accent', width: (percent) => Math.min(percent, 50) },
}

/** The greatest holdings of a scheme, by sector, by size of company and by company. */
export function holdingsOf(portfolio: SchemePortfolio) {
  const all = portfolio.scheme_wise_sector_holding_list ?? []
  const sectors = all.slice(0, shown).map(({ sector_code, sector_name, perc_hold }) => ({
    name: sector_name,
    percent: twoDecimals(perc_hold),
    tone: sectorTones[sector_code] ?? otherTone,
  }))
  if (all.length > shown) {
    const rest = Math.round(10_000 - sectors.reduce((sum, { percent }) => sum + 100 * Number(percent), 0))
    sectors.push({ name: 'Others', percent: (rest / 100).toFixed(2), tone: otherTone })
  }
  return {
    sectors,
    caps: (portfolio.scheme_wise_mcap_holding_list ?? []).flatMap(({ mcaptype, perc_hold }): SplitPart[] => {
      const group = groups[mcaptype]
      const percent = Math.trunc(Number(perc_hold) || 0)
      return group ? [{ text: `${mcaptype} ${percent}%`, share: group.width(percent), look: group.look }] : []
    }),
    companies: (portfolio.scheme_list ?? []).slice(0, shown).map(({ company_name, percentage_hold }) => ({
      name: company_name,
      percent: twoDecimals(percentage_hold),
    })),
  }
}
export type SchemeHoldings = ReturnType<typeof holdingsOf>
