import { computed, reactive, shallowRef } from 'vue'

export interface Page<Row> {
  rows: readonly Row[]
  /** Judge this by the reply as it came, before any row is dropped. */
  isLast: boolean
}

export interface PagedSource<Row> {
  /** Tells rows apart. A row that comes again on a later page is ignored. */
  id: (row: Row) => string | number
  /** Fetches a page; the first is 1. Must reject when the request fails or the server refuses it. */
  read: (page: number) => Promise<Page<Row>>
  /** Rows from the reply cache, shown until the first page replaces them. Must not wait for the network. */
  cached?: () => Promise<readonly Row[]>
  /** Filters and sorts the loaded rows for display, without changing its argument. It may read reactive state. */
  show?: (rows: readonly Row[]) => readonly Row[]
}

/** The state of a list that is loaded page by page. `PagedList` displays it. None of the functions rejects. */
export interface Paged<Row> {
  readonly id: PagedSource<Row>['id']
  /** All loaded rows. */
  readonly rows: readonly Row[]
  /** What `show` makes of them. */
  readonly shown: readonly Row[]
  /** At least one page has arrived. */
  readonly isLoaded: boolean
  readonly isLoading: boolean
  readonly hasMore: boolean
  /** The last page has arrived, no request is running or has failed, and there is nothing to show. */
  readonly isEmpty: boolean
  /** Set while the latest request has failed: whether it was for the first page or a later one. */
  readonly failed: 'first' | 'next' | undefined
  /** Loads the first page unless it is there, or repeats the request that failed. */
  readonly load: () => Promise<void>
  /** Loads pages until there is one more row to show, the list ends or a request fails. */
  readonly more: () => Promise<void>
  /** Starts again for the same query. The old rows stay until the first page replaces them. */
  readonly refresh: () => Promise<void>
  /** Starts again for a new query. The old rows go at once. */
  readonly reset: () => Promise<void>
}

/** What `PagedList` needs of it. */
export type Listed<Row> = Pick<
  Paged<Row>,
  'id' | 'shown' | 'isLoaded' | 'isLoading' | 'hasMore' | 'isEmpty' | 'failed' | 'load' | 'more'
>

/** A server that ignores the page number would be asked for ever. */
const MAX_REPEATED_PAGES = 3
/** So would a source that sends empty pages and never a last one. The user can continue with "Try again". */
const MAX_EMPTY_PAGES = 50

/**
 *     readonly orders = paged({
 *       id: (order: Order) => order.order_id,
 *       read: (page) => orderBook(page, size).then((rows) => ({ rows, isLast: rows.length < size })),
 *       show: (rows) => rows.filter(this.filter.accepts),
 *     })
 */
export function paged<Row>({ id, read, cached, show = (rows) => rows }: PagedSource<Row>): Paged<Row> {
  const rows = shallowRef<readonly Row[]>([])
  // The rows are reactive like all other state of a screen, unless `read` marks them raw.
  const shown = computed(() => show(reactive(rows.value) as readonly Row[]))
  const isLoaded = shallowRef(false)
  const isLoading = shallowRef(false)
  const hasMore = shallowRef(true)
  const failed = shallowRef<Paged<Row>['failed']>()
  const isEmpty = computed(() => !hasMore.value && !isLoading.value && !failed.value && !shown.value.length)

  /** One pass through the pages. Starting again replaces it, which is how late replies are recognised. */
  let pass = { pages: 0, repeated: 0 }
  /** Whoever waits for a pass goes on to wait for the one that replaces it: the old request may hang. */
  let running: Promise<void> | undefined
  let end = () => {}

  function add(page: Page<Row>) {
    const kept = pass.pages ? rows.value : []
    const known = new Set(kept.map(id))
    const added = page.rows.filter((row) => !known.has(id(row)) && known.add(id(row)))
    rows.value = [...kept, ...added]
    pass.pages++
    pass.repeated = page.rows.length && !added.length ? pass.repeated + 1 : 0
    hasMore.value = !page.isLast && pass.repeated < MAX_REPEATED_PAGES
    isLoaded.value = true
  }

  async function readPages() {
    const own = pass
    if (!isLoading.value) running = new Promise((resolve) => (end = resolve))
    isLoading.value = true
    failed.value = undefined
    try {
      if (cached && !isLoaded.value) {
        const early = await cached().catch(() => [])
        if (own !== pass) return
        rows.value = early
      }
      let shownBefore
      let emptyPages = 0
      do {
        if (emptyPages === MAX_EMPTY_PAGES) throw new Error('The pages are empty, but none is the last')
        const page = await read(own.pages + 1)
        if (own !== pass) return
        shownBefore = own.pages ? shown.value.length : 0
        add(page)
        emptyPages = page.rows.length ? 0 : emptyPages + 1
      } while (hasMore.value && shown.value.length <= shownBefore)
    } catch (error) {
      if (own !== pass) return
      console.error('A page could not be loaded:', error)
      failed.value = own.pages ? 'next' : 'first'
    }
    end()
    isLoading.value = false
  }

  async function advance() {
    if (pass.pages && !hasMore.value) return
    if (!isLoading.value) void readPages()
    await running
  }

  async function more() {
    const own = pass
    const isRefreshing = !own.pages && rows.value.length > 0
    await advance()
    // A refresh brings only the first page again; the caller still waits for further rows.
    if ((isRefreshing || own !== pass) && !failed.value) await more()
  }

  async function load() {
    if (failed.value || !pass.pages || !shown.value.length) await advance()
  }

  async function refresh() {
    pass = { pages: 0, repeated: 0 }
    void readPages()
    await running
  }

  function reset() {
    rows.value = []
    isLoaded.value = false
    hasMore.value = true
    return refresh()
  }

  return reactive({
    id,
    rows,
    shown,
    isLoaded,
    isLoading,
    hasMore,
    isEmpty,
    failed,
    load,
    more,
    refresh,
    reset,
  }) as Paged<Row>
}
