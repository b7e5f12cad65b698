import { ParamService } from '@/core/browser'
import { clsConstants as c } from '@/core/constants'
import { toastservice } from '@/core/dialogs'
import { isHttpFailure } from '@/core/http'
import { AnalyticsService } from '@/core/log'
import { Screen } from '@/core/screen'
import { g } from '@/core/state'
import { getUsersByPan } from '@/services/authentication/recovery'
import { messageOf, readyToLogIn } from '@/shell/public/login/login'
import { root } from '@/ui/stack'
import { isBirthDate } from './birth-date'

/** Finds a forgotten user id by PAN and date of birth. */
export class ForgotUserid extends Screen {
  pan = ''
  /** DD/MM/YYYY */
  selecteddate = ''
  verifying = false
  verifyingDone = false
  incorrectDetails = false
  showCalendar = false

  get canRetrieve() {
    return this.pan.length === 10 && this.selecteddate.length === 10 && !this.incorrectDetails
  }

  onCreate() {
    AnalyticsService.setVisitedScreen('FOREGT USERID', 'FOREGT_USERID')
  }

  onBack() {
    return this.verifying || this.verifyingDone
  }

  pick(date: string) {
    this.selecteddate = date
    this.incorrectDetails = false
  }

  async retreiveID() {
    if (!this.canRetrieve || this.verifying) return
    this.verifying = true
    try {
      const userId = await find(this.pan, this.selecteddate.trim())
      if (userId) this.succeed(userId)
      else this.incorrectDetails = true
    } catch (failure) {
      // Without an answer of the gateway the details may be right, and can be sent again.
      if (isHttpFailure(failure) && failure.status >= 400 && failure.status < 500)
        this.incorrectDetails = true
      else toastservice.showAtBottom(messageOf(failure))
    } finally {
      this.verifying = false
    }
  }

  private succeed(userId: string) {
    this.verifyingDone = true
    this.after(2000, () => {
      g.User.userId = userId
      ParamService.page = 'forgotUserID'
      root(c.C_S_PAGE_ROUTE_SIGNIN)
    })
  }
}

/** Returns the user id, or undefined when nobody has this PAN and date of birth. */
async function find(pan: string, date: string) {
  if (!/^[A-Z]{5}\d{4}[A-Z]$/i.test(pan.trim()) || !isBirthDate(date)) return undefined
  await readyToLogIn()
  const { status, data } = await getUsersByPan(pan)
  const born = date.replaceAll('/', '-')
  return status ? data?.find(({ dob }) => dob === born)?.user_id : undefined
}
