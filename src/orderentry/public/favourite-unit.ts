import { clsConstants as c } from '@/core/constants'
import { safely } from '@/core/screen'
import { LocalStorageService } from '@/core/storage'
import type { QuantityUnit } from '@/exchange/orders/quantity'
import { clsTradingMethod } from '@/market'

/** By grouped segment. The phone has one such map for all its users. */
type Favourites = Record<string, { type: QuantityUnit; favorite: boolean } | undefined>

const key = c.LOCAL_STORAGE_PREFERRED_ORDER_SELECTION

const readAll = () =>
  safely<Favourites>('favouriteUnit', 'read', {}, async () => {
    const stored: unknown = JSON.parse((await LocalStorageService.getItem<string>(key)) ?? '{}')
    return stored && typeof stored === 'object' ? (stored as Favourites) : {}
  })

/** Returns the favourite unit for such a scrip, if there is one. The caller checks that it offers that unit. */
export async function readFavouriteUnit(exchange: string, instrument: string) {
  const entry = (await readAll())[clsTradingMethod.getGroupedSegement(exchange, instrument)]
  return entry?.favorite ? entry.type : undefined
}

let lastWrite: Promise<unknown> = Promise.resolve()

/** Makes `type` the only favourite for such a scrip, or with `favorite` false leaves none. Writes keep their order. */
export function writeFavouriteUnit(
  exchange: string,
  instrument: string,
  type: QuantityUnit,
  favorite: boolean,
) {
  const group = clsTradingMethod.getGroupedSegement(exchange, instrument)
  const write = async () =>
    LocalStorageService.setObject(key, { ...(await readAll()), [group]: { type, favorite } })
  return (lastWrite = lastWrite.then(write, write))
}
