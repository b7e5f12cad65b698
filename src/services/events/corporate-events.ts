import { CommonMethods } from '@/core/common'
import { g, type MarketEvent } from '@/core/state'
import { indianToday } from '@/platform/indian-time'
import { CDSServicesProvider, rowsOf } from '../corporate-data'

const daysAhead = 30

/** What is to happen to listed companies, once for each exchange on which they are listed. */
export async function corporateEvents(): Promise<MarketEvent[]> {
  if (!g.CMOTMode) return []
  const { resp } = await CDSServicesProvider.getEventData(
    CommonMethods.getCDSDate(indianToday()),
    CommonMethods.getCDSDate(indianToday(daysAhead)),
  )
  return rowsOf(resp).flatMap(({ ScripData_NSE, ScripData_BSE, EventType, Description, Title }) =>
    [ScripData_NSE, ScripData_BSE].flatMap((scrip) =>
      !scrip?.MarketSegmentId
        ? []
        : {
            type: 'Corporate',
            mktid: scrip.MarketSegmentId,
            token: scrip.MAVOCode,
            name: scrip.Symbol.trim(),
            event: EventType,
            Desc: Description || Title,
            class: '',
            class2: 'z-tag event',
          },
    ),
  )
}
