import { g } from '@/core/state'
import { build } from '@/core/state/build'
import { LocalStorageService } from '@/core/storage'
import { current, isMoving, root } from '@/ui/stack'
import { startUp } from '../initialize/start-up'
import { readRecord } from '../session/saved/stored-record'
import { networkErrorScreen } from '../shell.routes'
import { bringBackConfiguration } from './kept-data'
import { hideSplash } from './splash'

/** A test build asks once which server to use, and stores the choice. */
export const isUATEnvironment = build.environment === 'UAT'

export interface ChosenServer {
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
  networkErrorScreen.root(isUATEnvironment)
}

/** Continues the start once there is a network. A test build without a stored server asks for one first. */
export async function openStart(isTestBuild = isUATEnvironment) {
  g.IsUAT = isTestBuild
  if (isTestBuild && !(await useChosenServer())) {
    hideSplash()
    return root('uatenvionment-setting')
  }
  if (current.value || !(await bringBackConfiguration())) return root('initialize')
  // Usually the first screen is known within 100 ms; the start-up screen is shown only when it is not.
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
