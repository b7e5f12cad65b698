import { CommonMethods } from '@/core/common'
import { logError } from '@/core/log'
import { Model } from '@/core/screen'
import { indianNow } from '@/platform/indian-time'
import { CDSServicesProvider, rowsOf } from '@/services'
import { failed, loading, ready, type Loaded } from '@/ui/components'
import { isSameDay, isSameMonth } from '@/ui/components/calendar/month'
import { distinct } from '@/ui/components/filters/distinct'
import { companyEvent, type CompanyEvent } from './market-event'

/** The calendar of company events: the month on show, one day's events, and the sheet of one of them. */
export class EventsCalendar extends Model {
  currentDate = indianNow()
  private today = this.currentDate
  /** The events of the whole month. */
  events: Loaded<CompanyEvent[]> = loading()
  private isBegun = false
  /** The month is shown; otherwise only its day. */
  fullcalendar = true

  /** The type by which the days are narrowed; "" for all. */
  eventFilterType = ''
  /** The type that is chosen in the open filter. */
  pendingType = ''
  showEventsFilterPopup = false
  showSearchEvents = false

  /** The event whose sheet is open. */
  selectedEvent?: CompanyEvent

  /** Loads the month when the calendar is reached for the first time. */
  reach() {
    if (!this.isBegun) return this.getEventData()
  }

  async getEventData() {
    this.isBegun = true
    const month = this.currentDate
    const [year, at] = [month.getFullYear(), month.getMonth()]
    const [from, to] = [new Date(year, at, 1), new Date(year, at + 1, 0)].map(CommonMethods.getCDSDate)
    this.events = loading()
    const events = await CDSServicesProvider.getEventData(from!, to!).then(
      ({ resp }) => ready(rowsOf(resp).flatMap((row) => companyEvent(row) ?? [])),
      (error: unknown) => {
        logError('MarketmainPage', 'getEventData', error)
        return failed<CompanyEvent[]>('The events could not be loaded.')()
      },
    )
    // The user may have gone on to another month.
    if (isSameMonth(month, this.currentDate)) this.events = events
  }

  /** A night has passed. Yesterday's events make way for today's, unless the user has chosen another day. */
  beginDay() {
    const [yesterday, today] = [this.today, indianNow()]
    this.today = today
    if (isSameDay(this.currentDate, yesterday)) return this.onCurrentDateChanged(today)
  }

  onCurrentDateChanged(date: Date) {
    const before = this.currentDate
    this.currentDate = date
    if (!isSameMonth(before, date)) return this.getEventData()
  }

  /** "15 Mar 2024" */
  get dayText() {
    const day = this.currentDate
    return `${day.getDate()} ${CommonMethods.getAlphaMonth(day.getMonth())} ${day.getFullYear()}`
  }

  changeCalenderMode() {
    this.fullcalendar = !this.fullcalendar
  }

  /** Whether a day is marked: it has events, of the type by which the days are narrowed. */
  hasEvents(day: Date) {
    return this.offered.some(({ startTime }) => isSameDay(startTime, day))
  }

  private get offered() {
    const { eventFilterType: type } = this
    return (this.events.data ?? []).filter(({ eventType }) => !type || eventType === type)
  }

  private get selectedAllDateEvents() {
    return this.events.data?.filter(({ startTime }) => isSameDay(startTime, this.currentDate)) ?? []
  }

  get selectedDateEvents() {
    return this.offered.filter(({ startTime }) => isSameDay(startTime, this.currentDate))
  }

  /** The types of the day's events. */
  get allEventType() {
    return distinct(this.selectedAllDateEvents.map(({ eventType }) => eventType))
  }

  /** The types of the events from tomorrow on. */
  get upcomingEventData() {
    const now = indianNow()
    return distinct(
      (this.events.data ?? []).filter(({ startTime }) => startTime > now).map(({ eventType }) => eventType),
    )
  }

  /** Its button can be tapped before the calendar is reached. */
  showSearchPopupEvents(isOpen: boolean) {
    if (isOpen) void this.reach()
    this.showSearchEvents = isOpen
  }

  showEventsFilter(isOpen: boolean) {
    if (isOpen) this.pendingType = this.eventFilterType
    this.showEventsFilterPopup = isOpen
  }

  setEventFilter(type: string) {
    this.pendingType = type
  }

  applyEventsFilter() {
    this.eventFilterType = this.pendingType
    this.showEventsFilterPopup = false
  }

  clearEventsFilter() {
    this.eventFilterType = this.pendingType = ''
    this.showEventsFilterPopup = false
  }

  showEventDetailsPopup(event: CompanyEvent) {
    this.selectedEvent = event
  }

  closeEventsDetailsPopup() {
    this.selectedEvent = undefined
  }
}
