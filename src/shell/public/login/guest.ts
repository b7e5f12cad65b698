// What the guest sign-up shares with a guest's start, and with the sign-up inside a host app.

export { becomeGuest, openGuestLandingPage, rememberGuest } from '../../session/guest-session'
export { askGateway, guestRequest, refusalOf, refusedText, type GuestReply } from '../../sso/guest-login'
