import { AnalyticsService } from '@/core/log'
import { CDSServicesProvider } from '@/services/corporate-data'
import { institutionsScreen } from '../screeners.routes'
import { StatisticsPage } from '../shared/statistics-page'
import { toBlock, type ActivityBlock, type Institution } from './activity-blocks'

/** What foreign and domestic institutions and mutual funds have bought and sold, day by day. */
export class FiiDiiMfPage extends StatisticsPage<ActivityBlock> {
  protected readonly param = institutionsScreen.take()
  protected readonly failure = 'The figures could not be loaded.'
  tabName: Institution = 'FII'
  readonly tabs: { value: Institution; text: string }[] = [
    { value: 'FII', text: 'FII' },
    { value: 'DII', text: 'DII' },
    { value: 'MF', text: 'Mutual Funds' },
  ]

  override onCreate() {
    void AnalyticsService.setVisitedScreen('FII DII MF', 'FII_DII_MF')
    return super.onCreate()
  }

  /** `type` and `recordcount` say nothing in these replies. */
  protected async read() {
    const who = this.tabName
    const { ResponseObject } = await CDSServicesProvider.getFIIDIIMFData(who)
    return (ResponseObject.resultset ?? []).map((row) => toBlock(who, row))
  }

  switchTab(who: Institution = 'FII') {
    this.tabName = who
    return this.load()
  }
}
