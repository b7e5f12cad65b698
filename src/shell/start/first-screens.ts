// Nearly every start opens one of these screens. Importing them here puts them into the main bundle, which saves some
// forty small requests.
import '../initialize/initialize.page.vue'
import '../mpin/mpinlogin.page.vue'
import '../signin/signin.page.vue'
