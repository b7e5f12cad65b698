// Builds the practice scrip master of the browser tests' day into its cache. Otherwise the broker of every end-to-end
// worker would build its own copy at the same time.
import { fixedDay } from '../e2e/app/broker'
import { clock } from '../sandbox/clock'
import { scripMaster } from '../sandbox/content/scrip-master'

clock.set(fixedDay)
await scripMaster.zip()
