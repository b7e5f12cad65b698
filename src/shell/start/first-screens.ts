// One of these is the first screen of nearly every start. Named here, they come with the app's first file instead of
// as forty small ones after it.
import '../initialize/initialize.page.vue'
import '../mpin/mpinlogin.page.vue'
import '../signin/signin.page.vue'
