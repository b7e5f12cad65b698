/**
 * The texts that the app asks for by code. An app without one of them shows an empty dialog, so none may be missing.
 * "{0}" takes a value; "Margin Plus" is replaced by the app's own name of cover orders.
 */
export const messages: Record<string, string> = {
  // Signing in and updating
  KXQT3: 'Please enter your User ID.',
  KXQT6: 'Please enter your password.',
  KXQT280: 'This password is too easy to guess. Please choose another one.',
  APP03: 'A new version of the app is available. Please update it to go on trading.',

  // Live prices
  KXQT98: 'Connected',
  KXQT100: 'The connection to the order server is lost.',
  KXQT101: 'The connection to the price server is lost.',

  // Choosing a contract
  KXQT26: 'Please enter a symbol.',
  KXQT27: 'Please choose a series.',
  KXQT28: 'Shares have no expiry date.',
  KXQT29: 'Shares have no strike price.',
  KXQT30: 'Shares have no option type.',
  KXQT32: 'Futures and options have no series.',
  KXQT33: 'Please choose an expiry date.',
  KXQT34: 'Please check the strike price: options need one, futures have none.',
  KXQT35: 'Please check the option type: options need one, futures have none.',
  KXQT39: 'The symbol contains a character that is not allowed.',

  // Quantities and prices. Number and tick size follow the text.
  KXQT46: 'Quantity should be a multiple of ',
  KXQT61: 'The price has too many decimals.',
  KXQT62: 'Price should be a multiple of ',
  KXQT63: ' (tick size).',
  KXQT69: 'Trigger price should be a multiple of ',
  KXQT71: 'For a stop-loss buy order the trigger price cannot be above the price.',
  KXQT73: 'For a stop-loss sell order the trigger price cannot be below the price.',
  KXQT351: 'Market protection: ',
  OE123: 'Price is above {0}, the upper end of the usual range.',
  OE124: 'Price is below {0}, the lower end of the usual range.',
  OE125: 'Price cannot be above {0}. Please enter {0} or less.',
  OE126: 'Price cannot be below {0}. Please enter {0} or more.',

  // Cover and bracket orders
  OE103: 'Your Margin Plus buy order is squared off by its stop-loss or at the end of the session.',
  OE104: 'Your Margin Plus sell order is squared off by its stop-loss or at the end of the session.',
  KXQT215: 'Margin Plus is not allowed at this price.',
  KXQT218: 'Margin Plus is not allowed with this validity.',
  KXQT219: 'Margin Plus is not allowed: the price of the underlying is not available.',
  KXQT220: 'Margin Plus is not allowed for this scrip.',
  KXQT370: '{0} order needs a price.',
  KXQT371: '{0} order is not allowed with this validity.',
  KXQT372: '{0} order is not allowed for this scrip.',
  KXQT373: '{0} order is not allowed: the price of the underlying is not available.',
  KXQT374: '{0} order is not allowed at this price.',

  // Under the names of settings
  APP_BANNED_SCRIP_MESSAGE: 'Security is in banned list, do you want to place order?',
  APP_T2T_SCRIP_ERROR_MESSAGE:
    'You are placing order in Trade to trade Scrip and Intraday square off is not allowed.',
  APP_SHORT_SELL_MESSAGE: 'You cannot square off more than you hold in',
  APP_REVOKE_DISCLAIMER:
    'Revoke will not be allowed for any scrips which have Pending/Executed Delivery sell orders. Revoke request can be initiated only after 20 minutes of eDIS authentication.',

  // Why a sale needs no, or gets no, depository authorisation. "{1}" is the exchange.
  EDIS01: 'You do not hold this scrip. It cannot be sold for delivery on {1}.',
  EDIS02: 'You are selling more than you hold on {1}.',
  EDIS03: 'Your depository account is not linked for {1}.',
}
