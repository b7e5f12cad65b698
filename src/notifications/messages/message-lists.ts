import { Model } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { MessageService, type MessagePage } from '@/services/messages'
import type { PushedMessage } from '@/services/records'
import { paged, type Option, type Page, type Paged } from '@/ui/components'
import { brokerMessage, exchangeMessage, orderMessage, type MessageRow } from './message-rows'

export type MessageTab = 'ORDERMESSAGE' | 'BROKERMESSAGE' | 'EXCHANGEMESSAGE'

interface Options {
  /** How a push message is shown among the broker's. */
  pushRow: (row: PushedMessage) => MessageRow
  /** The order of the broker's list; otherwise push messages come first. */
  sort?: (rows: readonly MessageRow[]) => readonly MessageRow[]
}

const noPage: Page<MessageRow> = { rows: [], isLast: true }
const idOf = ({ id }: MessageRow) => id

/** The segments that the user may trade and whose exchange sends messages. */
const allowedExchanges = (): Option<number>[] =>
  g.User.exchangesList
    .map((name) => Number(clsTradingMethod.getMktSegFromApiExchangeName(name)))
    .filter((segment) => segment > 0)
    .map((value) => ({ value, text: clsTradingMethod.getExchangeNameDesc(value) }))

/** The order, broker and exchange messages. Each list loads its first page when `open` is called for it. */
export class MessageLists extends Model {
  readonly exchangeAllowedArry = allowedExchanges()
  selectedExch = this.exchangeAllowedArry[0]
  showExchange = false
  /** How many messages there are on all pages, as far as the gateway has said. */
  readonly counts: Record<MessageTab, number> = { ORDERMESSAGE: 0, BROKERMESSAGE: 0, EXCHANGEMESSAGE: 0 }
  readonly lists: Record<MessageTab, Paged<MessageRow>>

  constructor({ pushRow, sort }: Options) {
    super()
    const size = settings.messagesPerPage
    this.lists = {
      ORDERMESSAGE: paged({
        id: idOf,
        read: async (page) =>
          this.pageOf('ORDERMESSAGE', page, await MessageService.orderMessages(page, size), orderMessage),
      }),
      BROKERMESSAGE: paged({
        id: idOf,
        show: sort,
        read: async (page) => {
          const pushes = page === 1 ? await MessageService.getFCMNotification(size) : undefined
          const reply = await MessageService.brokerMessages(page, size)
          const { rows, isLast } = this.pageOf('BROKERMESSAGE', page, reply, brokerMessage)
          const pushed = pushes?.status === 1 ? (pushes.result ?? []) : []
          return { rows: [...pushed.map(pushRow), ...rows], isLast }
        },
      }),
      EXCHANGEMESSAGE: paged({
        id: idOf,
        read: async (page) => {
          const exchange = this.selectedExch
          if (!exchange) return noPage
          const name = clsTradingMethod.getApiExchangeName(exchange.value)
          const reply = await MessageService.exchangeMessages(name, 1, page, size)
          if (exchange !== this.selectedExch) return noPage
          const toRow = exchangeMessage(clsTradingMethod.getExchangeName(exchange.value))
          return this.pageOf('EXCHANGEMESSAGE', page, reply, toRow)
        },
      }),
    }
  }

  /** Shows a tab. A list that was empty may have got its first message since; others start again if they `hasNews`. */
  open(tab: MessageTab, hasNews = false) {
    this.showExchange = false
    const list = this.lists[tab]
    return hasNews || list.isEmpty ? list.refresh() : list.load()
  }

  showExchangePopUp() {
    this.showExchange = !this.showExchange
  }

  /** Loads the messages of another exchange, or those of the same one again. */
  setValue(segment: number) {
    this.selectedExch = this.exchangeAllowedArry.find(({ value }) => value === segment)
    this.counts.EXCHANGEMESSAGE = 0
    return this.lists.EXCHANGEMESSAGE.reset()
  }

  /** Without a total, the list goes on until a page is empty. Push messages are not part of the total. */
  private pageOf<Row>(
    tab: MessageTab,
    page: number,
    { status, metaData, result }: MessagePage<Row>,
    toRow: (row: Row) => MessageRow,
  ): Page<MessageRow> {
    if (!status || status === 'error') throw new Error('The messages were refused.')
    const rows = result ?? []
    const total = metaData?.totalRecords ?? 0
    this.counts[tab] = total
    const before = page === 1 ? 0 : this.lists[tab].rows.filter(({ isPush }) => !isPush).length
    return { rows: rows.map(toRow), isLast: !rows.length || (total > 0 && before + rows.length >= total) }
  }
}
