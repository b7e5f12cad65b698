/*
 * Makes up the directors, address and auditor of a company. Each function seeds its own source of
 * luck with the ISIN, so a company keeps its people and offices from call to call without anything
 * being stored. The two seeds differ, so a change to the draws of one leaves the results of the
 * other as they were.
 */
import { chance } from '../random'
import type { Firm } from './firms'

const first =
  'Anil,Bela,Chetan,Deepa,Eshan,Farida,Girish,Hema,Irfan,Jaya,Kiran,Leela,Manoj,Nandini,Omar,Priya'.split(',')
const last =
  'Kulkarni,Menon,Shah,Iyer,Bose,Chopra,Dutta,Fernandes,Gill,Hegde,Joshi,Khanna,Nair,Pillai,Sethi'.split(',')

const offices: readonly [title: string, isExecutive: boolean][] = [
  ['Chairperson', false],
  ['Managing Director', true],
  ['Whole-time Director', true],
  ['Independent Director', false],
  ['Independent Director', false],
  ['Nominee Director', false],
]

/** Who leads a company. */
export function directorsOf({ isin }: Firm) {
  // One source serves all the offices in turn, so adding a draw or reordering the list changes the
  // people that come after it.
  const luck = chance(`directors ${isin}`)
  return offices.map(([title, isExecutive]) => ({
    name: `${luck.pick(first)} ${luck.pick(last)}`,
    title,
    isExecutive,
    studied: luck.pick(['B.Com., F.C.A.', 'B.Tech., M.B.A.', 'B.A., LL.B.', 'M.Sc., Ph.D.']),
    /** Lakhs of rupees a year. */
    pay: isExecutive ? luck.whole(120, 1800) : luck.whole(5, 40),
  }))
}

const cities: readonly [city: string, pin: string, code: string][] = [
  ['Mumbai', '400021', '022'],
  ['New Delhi', '110001', '011'],
  ['Bengaluru', '560001', '080'],
  ['Chennai', '600002', '044'],
  ['Kolkata', '700016', '033'],
  ['Hyderabad', '500032', '040'],
  ['Pune', '411004', '020'],
  ['Ahmedabad', '380009', '079'],
]
const streets = ['Lake View Road', 'Station Road', 'Old Mill Compound', 'Harbour Street', 'Temple Lane']

/** Where a company sits, with whom its shares are registered, and who audits it. */
export function officesOf({ isin, symbol }: Firm) {
  const luck = chance(`offices ${isin}`)
  const [city, pin, code] = luck.pick(cities)
  // The site keeps only letters and digits of the symbol: "A&B-C" becomes "abc".
  return {
    street: `${luck.whole(1, 90)} ${luck.pick(streets)}`,
    city,
    pin,
    phone: `${code}-00000000`,
    site: `https://${symbol.toLowerCase().replace(/[^a-z0-9]/g, '')}.practice.example`,
    auditor: `${luck.pick(last)} & ${luck.pick(last)}, Chartered Accountants`,
  }
}
