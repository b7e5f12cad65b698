import { faults } from '@/core/screen/guard'
import { logError } from './log-services'

/** From now on, what the guard of screens and services catches goes to the remote log. Called once, at start-up. */
export function reportFaultsToLog() {
  const toConsole = faults.report.bind(faults)
  faults.report = (fault) => {
    if (import.meta.env.DEV) toConsole(fault)
    logError(fault.cls, fault.method, fault.error)
  }
}
