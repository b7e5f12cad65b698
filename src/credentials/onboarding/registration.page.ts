/*
 * Collects a visitor's name, contact data, state and city and sends them as a registration.
 * Choosing a suggested state loads the cities that are suggested next. The form is checked before
 * sending, and the sign-in page opens two seconds after a success. Any other outcome shows a
 * message and leaves the entries as they are.
 */
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { d } from '@/core/state'
import { RestApiService } from '@/services/authentication'
import type { RegistrationRecord } from '@/services/records'
import { messageOf, readyToLogIn } from '@/shell/public/login/login'
import { root } from '@/ui/stack'
import { states } from './states'

/**
 * Only the names are upper-cased here, so the text must be upper case already: "MA" finds Madhya
 * Pradesh, Maharashtra and Manipur.
 */
const startingWith = (names: readonly string[], text: string) =>
  names.filter((name) => name.toUpperCase().startsWith(text))

/** Leaves a visitor's contact data with the broker, who then opens the account. */
export class RegistrationPage extends Screen {
  userName = ''
  mobileNo = ''
  emailId = ''
  searchText = ''
  searchCities = ''
  userNameErr = ''
  mobileErr = ''
  emailIdErr = ''
  /** Suggestions are shown while the user types, until one is chosen. */
  showStateList = false
  showCitiesList = false
  isSending = false
  registered = false
  /**
   * Filled only by choosing a state from the list. A state that is merely typed gets no city
   * suggestions, but a typed city still completes the form.
   */
  private citiesList: readonly string[] = []

  get state() {
    return this.showStateList && this.searchText
      ? startingWith(
          states.map(({ name }) => name),
          this.searchText,
        )
      : []
  }
  get hasNoState() {
    return this.showStateList && this.searchText !== '' && this.state.length === 0
  }
  get city() {
    return this.showCitiesList && this.searchCities ? startingWith(this.citiesList, this.searchCities) : []
  }
  get isComplete() {
    return this.searchText.trim() !== '' && this.searchCities.trim() !== ''
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('REGISTRATION', 'REGISTRATION')
  }

  onBack() {
    return this.isSending || this.registered
  }

  /** Another state has other cities. */
  searchState(text: string) {
    this.searchText = text.toUpperCase()
    this.searchCities = ''
    this.citiesList = []
    this.showStateList = true
  }

  loadDistrictsForSelectedState(state: string) {
    this.searchText = state.toUpperCase()
    this.searchCities = ''
    // Needs the exact spelling used in the list: "Goa" finds five cities, "GOA" none.
    this.citiesList = states.find(({ name }) => name === state)?.cities ?? []
    this.showStateList = false
  }

  searchCity(text: string) {
    this.searchCities = text.toUpperCase()
    this.showCitiesList = true
  }

  setCity(city: string) {
    this.searchCities = city.toUpperCase()
    this.showCitiesList = false
  }

  onKeyUp() {
    this.userNameErr = this.mobileErr = this.emailIdErr = ''
  }

  private validateForm() {
    // Clears the earlier errors first; the chain below then reports just the first field that
    // fails.
    this.onKeyUp()
    if (!this.userName.trim()) this.userNameErr = 'Please enter valid User Name.'
    else if (this.mobileNo.length < 10) this.mobileErr = 'Please enter valid mobile Number.'
    else if (!/^\S+@\S+$/.test(this.emailId.trim())) this.emailIdErr = 'Please enter valid Email Id.'
    else return true
    return false
  }

  async doRegistration() {
    // The validation comes last, so error texts change only when nothing is being sent and both
    // state and city are filled in.
    if (this.isSending || !this.isComplete || !this.validateForm()) return
    this.isSending = true
    try {
      const reply = await register({
        user_name: this.userName.trim().toUpperCase(),
        mobile_number: this.mobileNo,
        state: this.searchText.trim(),
        city: this.searchCities.trim(),
        email_id: this.emailId.trim(),
        plugin_info: d.GetPluginDetails(),
      })
      if (this.lifespan.isAway) return
      // Both texts must match exactly; a reply with status "Success" but another message is shown
      // to the user as a failure.
      const isDone = reply.status === 'Success' && reply.message === 'Registration Successful'
      if (isDone) this.succeed()
      else toastservice.showAtBottom(messageOf(reply))
    } catch (reason) {
      if (!this.lifespan.isAway) toastservice.showAtBottom(messageOf(reason))
    } finally {
      this.isSending = false
    }
  }

  private succeed() {
    // Stays true after isSending is reset, so onBack keeps returning true during the two seconds
    // before the sign-in page.
    this.registered = true
    this.after(2000, () => root(c.C_S_PAGE_ROUTE_SIGNIN))
  }
}

async function register(record: RegistrationRecord) {
  // If this preparation rejects, nothing is sent and doRegistration shows the reason.
  await readyToLogIn()
  return RestApiService.getRegistrationResponse(record)
}
