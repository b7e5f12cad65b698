// Builds today's practice scrip master into its cache. Otherwise the broker of every end-to-end worker would build
// its own copy at the same time.
import { scripMaster } from '../sandbox/content/scrip-master'

await scripMaster.zip()
