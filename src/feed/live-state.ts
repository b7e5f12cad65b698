import { computed, shallowReactive, shallowRef, watch } from 'vue'
import { d } from '@/core/state'

// Whether the prices on screen are live. The app's frame imports this file, so it must not import the rest of the feed.

/** Long enough for a first connection, or for the first reconnection two seconds after a loss. */
const graceMilliseconds = 4000
/** A connection that breaks again within this time has not ended the outage. */
const stableMilliseconds = 1000

/** Written by the provider, the broadcast socket and the quote holders. */
export const feedState = shallowReactive({
  /** The source of prices. "http" is a guest's snapshots, which are never refreshed; "none" means no session. */
  source: 'none' as 'none' | 'socket' | 'http',
  /** "streaming" once the server has accepted the logon. */
  socket: 'down' as 'down' | 'streaming' | 'logged-off',
  /** How many quote holders belong to what is on screen. */
  shownHolders: 0,
})

const status = computed(() => {
  const { source, socket } = feedState
  if (source === 'none') return 'idle'
  if (source === 'http' || socket === 'logged-off') return 'unavailable'
  return d.NetWorkConnected && socket === 'streaming' ? 'delivering' : 'interrupted'
})

const isOutage = shallowRef(false)
/** When the present interruption began. */
let interruptedAt: number | undefined
let timer: ReturnType<typeof setTimeout> | undefined

function endOutage() {
  interruptedAt = undefined
  isOutage.value = false
}

watch(
  status,
  (now) => {
    clearTimeout(timer)
    if (now === 'idle') endOutage()
    else if (now === 'unavailable') isOutage.value = true
    else if (now === 'delivering') timer = setTimeout(endOutage, stableMilliseconds)
    else {
      interruptedAt ??= performance.now()
      timer = setTimeout(() => (isOutage.value = true), interruptedAt + graceMilliseconds - performance.now())
    }
  },
  { flush: 'sync' },
)

/** True while a screen with prices is shown and no channel delivers them. Short interruptions don't count. */
export const pricesAreStale = computed(() => isOutage.value && feedState.shownHolders > 0)
