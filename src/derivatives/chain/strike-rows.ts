import { strikeLabel } from '@/scrips/public/scrip-names'
import type { ChainContract, StrikeRow } from '../public/chain-contract'

/** Pairs the calls and puts of one expiry by strike, lowest strike first. */
export function addExpiryWiseStrikePrice(contracts: readonly ChainContract[]) {
  const rows = new Map<number, StrikeRow>()
  for (const contract of contracts) {
    const { strike, type } = contract
    const row = rows.get(strike) ?? { strike, text: strikeLabel(contract.row.nStrikePrice1) }
    row[type] ??= contract
    rows.set(strike, row)
  }
  return [...rows.values()].sort((a, b) => a.strike - b.strike)
}

export const contractsOf = (rows: readonly StrikeRow[]) =>
  rows.flatMap(({ CE, PE }) => [CE, PE].filter((contract) => contract !== undefined))

/** The index of the first strike at or above the spot price; -1 without a price or without such a strike. */
export const spotIndexOf = (rows: readonly StrikeRow[], spot: number) =>
  spot > 0 ? rows.findIndex(({ strike }) => strike >= spot) : -1
