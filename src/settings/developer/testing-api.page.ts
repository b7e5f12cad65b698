/*
 * Reads a list of gateway calls, groups them and runs them singly or by ticked groups, turning
 * replies and refusals alike into result rows. Opening a group and ticking groups exclude each
 * other, and starting a run clears the earlier results. A single run also carries state forward:
 * the order id from a successful placing is written into the address of a later modify call. Bulk
 * runs send the calls as they stand.
 */
import { toastservice } from '@/core/dialogs'
import { HttpService, isHttpFailure } from '@/core/http'
import { Screen } from '@/core/screen'
import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { copyText } from '@/platform/clipboard'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { back } from '@/ui/stack'

export interface ApiCall {
  group: string
  name: string
  method: string
  url: string
  body?: unknown
}

export interface ApiResult {
  api_name: string
  group: string
  url: string
  /** The reply, or the refusal, as JSON. */
  data: string
  /**
   * True once the request resolved, whatever status the reply names inside; getOrderId therefore
   * checks that again.
   */
  status: boolean
}

interface ApiGroup {
  group: string
  isOpen: boolean
  isChecked: boolean
}

const same = (one: string, other: string) => one.toLowerCase() === other.toLowerCase()
const asText = (value: unknown) => JSON.stringify(value, null, 2) ?? ''

/** Runs the gateway calls of a file on the content server and shows their replies. For test builds. */
export class TestingApiPage extends Screen {
  readonly isTestBuild = g.IsUAT
  readonly serverUrl = g.VirtualDirectory
  apiData: Loaded<ApiCall[]> = loading()
  apiGroupList: ApiGroup[] = []
  apiResponse: ApiResult[] = []
  apiBulkResponse: ApiResult[] = []
  /** The index of the selected call in the open group, or -1. */
  visibleIndex = -1
  /** A group has been ticked since the last run of the ticked ones. */
  bulkTesting = false
  /** What the result sheet shows. */
  shown: ApiResult[] = []
  isResultOpen = false
  /** The calls under way: a double tap must not place an order twice. */
  running: string[] = []
  private orderId = ''

  onCreate() {
    if (!this.isTestBuild) return back()
    return this.load()
  }

  async load() {
    this.apiData = loading()
    try {
      const file = await HttpService.getStaticFile(`${settings.contentServer}apicalls.json`)
      const calls = JSON.parse(file) as ApiCall[]
      this.apiGroupList = [...new Set(calls.map(({ group }) => group))].map((group) => ({
        group,
        isOpen: false,
        isChecked: false,
      }))
      this.apiData = ready(calls)
    } catch {
      this.apiData = failed<ApiCall[]>('The list of calls could not be loaded.')()
    }
  }

  callsOf({ group }: ApiGroup) {
    return this.apiData.data?.filter((call) => same(call.group, group)) ?? []
  }

  /** Ticks a group for the next run of several. */
  modeSelection(chosen: ApiGroup) {
    for (const group of this.apiGroupList) group.isOpen = false
    chosen.isChecked = !chosen.isChecked
    this.bulkTesting = true
  }

  showTransactionGroup(chosen: ApiGroup) {
    // Worked out before the loop, which closes the chosen group as well; read afterwards, every
    // tap would open it.
    const isOpen = !chosen.isOpen
    for (const group of this.apiGroupList) Object.assign(group, { isOpen: false, isChecked: false })
    chosen.isOpen = isOpen
    this.clearResults()
    this.visibleIndex = -1
  }

  private clearResults() {
    this.apiResponse = []
    this.apiBulkResponse = []
  }

  async specificApiCalls(call: ApiCall, index: number) {
    if (this.running.includes(call.name)) return
    this.clearResults()
    this.visibleIndex = this.visibleIndex === index ? -1 : index
    // Has to come before run, which takes the address from the call.
    if (same(call.method, 'PUT')) this.modifyOrderRequest(call)
    this.running.push(call.name)
    const { result, reply } = await this.run(call)
    // Reached after a refusal too, because run turns a failed request into a result instead of
    // rejecting. Otherwise the name would stay in the list and block the call for good.
    this.running = this.running.filter((name) => name !== call.name)
    this.apiResponse.push(result)
    if (result.status && same(call.method, 'POST')) this.getOrderId(call, reply)
  }

  private async run(call: ApiCall): Promise<{ result: ApiResult; reply?: unknown }> {
    const { name, group, url, body } = call
    const about = { api_name: name.toUpperCase(), group: group.toUpperCase(), url: this.serverUrl + url }
    try {
      const reply = await this.send(call.method.toUpperCase(), url, body)
      return { reply, result: { ...about, data: asText(reply), status: true } }
    } catch (error) {
      // An HTTP failure gives its error member, or msg when that is null or undefined; anything
      // else thrown is shown as text.
      const reason = isHttpFailure(error) ? (error.error ?? error.msg) : String(error)
      return { result: { ...about, data: asText(reason), status: false } }
    }
  }

  private send(method: string, url: string, body: unknown) {
    if (method === 'POST') return HttpService.postJson(this.serverUrl, url, body)
    if (method === 'PUT') return HttpService.putJson(this.serverUrl, url, body)
    if (method === 'DELETE') return HttpService.deleteJson(this.serverUrl, url)
    return HttpService.getJson(this.serverUrl, url)
  }

  /** The order that was placed last is the one to modify. */
  private getOrderId({ name }: ApiCall, reply: unknown) {
    // Object() turns a null or undefined reply into an empty object, so that taking it apart does
    // not throw.
    const { status, data } = Object(reply) as { status?: unknown; data?: { orderId?: string | number } }
    if (same(name, 'Place Regular Order') && same(String(status), 'success'))
      this.orderId = String(data?.orderId ?? '')
  }

  private modifyOrderRequest(call: ApiCall) {
    // With order 77, 'orders/NSE_EQ/0' becomes 'orders/NSE_EQ/77'. The call itself is changed, so
    // the new address also holds for later bulk runs; with no order placed yet it stays as the
    // file gave it.
    if (same(call.name, 'Modify Regular Order') && this.orderId)
      call.url = call.url.slice(0, call.url.lastIndexOf('/') + 1) + encodeURIComponent(this.orderId)
  }

  /** Sends all calls of the ticked groups at once. */
  async startTesting() {
    const calls = this.apiGroupList
      .filter(({ isChecked }) => isChecked)
      .flatMap((group) => this.callsOf(group))
    this.clearResults()
    this.bulkTesting = false
    // Results stand in the order in which replies arrive. The array is picked before the wait, so
    // replies that come after a clearing land in the old array and not among newer results.
    await Promise.all(calls.map(async (call) => this.apiBulkResponse.push((await this.run(call)).result)))
  }

  viewResult(results: ApiResult[]) {
    this.shown = results
    this.isResultOpen = true
  }

  async copyText(text: string) {
    await copyText(text)
    // Comes after the wait, so a failed copy is not announced as done.
    toastservice.showAtBottom('Response copied to Clipboard.')
  }
}
