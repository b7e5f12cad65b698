import { ParamService } from '@/core/browser'
import { clsConstants } from '@/core/constants'
import { g } from '@/core/state'
import { build } from '@/core/state/build'
import { LocalStorageService } from '@/core/storage'
import { current, isMoving, root } from '@/ui/stack'
import { startUp } from '../initialize/start-up'
import { readRecord } from '../session/stored-record'
import { bringBackConfiguration } from './kept-data'
import { hideSplash } from './splash'

/** A test build asks once for the server that it belongs to, and keeps the answer. */
export const isUATEnvironment = build.environment === 'UAT'

interface ChosenServer {
  ComId: string
  SubComId: string
  LocalComId: string
  SubLocalComId: string
  /** Without the port. */
  URL: string
  /** "/", or ":" with the port and "/". */
  PORT: string
}

export const openNetworkError = () => {
  hideSplash()
  root(clsConstants.C_S_PAGE_ROUTE_ERRORNETWORK)
}

/** The way into the app once there is a network: by way of the choice of a server in a test build that has none. */
export async function openStart(isTestBuild = isUATEnvironment) {
  g.IsUAT = isTestBuild
  if (isTestBuild && !(await useChosenServer())) {
    hideSplash()
    return root('uatenvionment-setting')
  }
  ParamService.myParam = undefined
  if (current.value || !(await bringBackConfiguration())) return root('initialize')
  // On most mornings the first screen is known before the start picture could be drawn.
  setTimeout(() => current.value || isMoving() || root('initialize', { isUnderWay: true }), 100)
  await startUp(true)
}

async function useChosenServer() {
  const chosen = readRecord<ChosenServer>(await LocalStorageService.getItem('IS_UAT_SET'))
  if (!chosen) return false
  const { ComId, SubComId, LocalComId, SubLocalComId, URL, PORT } = chosen
  const address = URL + PORT
  Object.assign(g, { ComId, SubComId, LocalComId, SubLocalComId, URL, PORT })
  Object.assign(g, { VirtualDirectory: address, URL_CDSSERVER: `${address}cds/` })
  return true
}
