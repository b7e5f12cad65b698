// The order matters: Ionic's own css first, our overrides of it last.
import '@ionic/vue/css/core.css'
import '@ionic/vue/css/normalize.css'
import '@ionic/vue/css/structure.css'
import '@fontsource-variable/rubik/wght.css'
import './tokens.css'
import './kit.css'
import './components.css'
import './ionic.css'

export { showDark, showLargeFont } from './look'
