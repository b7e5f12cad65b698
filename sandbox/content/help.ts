/**
 * Holds the help questions and turns them into the list that the content server sends as
 * helpQuestion.json. Button and page may be left out of a row; help fills them with empty strings,
 * so the entries all have the same fields. The ID is the position plus 1, so a row inserted higher
 * up renumbers those after it, and the video goes to whichever question stands first. An empty
 * page leaves url empty too, while "brokerage" becomes the caller's origin followed by
 * /pages/brokerage.
 */
const questions: readonly [question: string, answer: string, button?: string, page?: string][] = [
  [
    'How do I add money to my account',
    'Open Funds in the menu, type the amount and choose UPI or your bank. The money is there as soon as your bank has confirmed the payment.',
  ],
  [
    'When does withdrawn money reach my bank',
    'Requests made before 4 pm on a working day are paid out the same evening, later ones on the next working day.',
  ],
  [
    'Why was my order rejected',
    'The order book shows the reason under the order. Most often the margin was short, or the price lay outside of the day’s range.',
  ],
  [
    'What is an after-market order',
    'An order that you place while the exchange is closed. It is sent when the market opens next.',
  ],
  [
    'How do I sell shares from my demat account',
    'Sell them as usual. If you have not given a power of attorney, your depository asks you to authorise the debit first.',
  ],
  [
    'What do the circuit limits mean',
    'The exchange refuses orders outside of the day’s price range. The range stands on the quote screen of each scrip.',
  ],
  [
    'How are brokerage and charges worked out',
    'The order ticket shows them before you place the order. The contract note lists them for every trade.',
    'See the rates',
    'brokerage',
  ],
  ['How do I change my M-PIN', 'Open Settings, then Security, and choose Change M-PIN.'],
]

/** The questions that everybody asks, with the pages of this broker behind them; the first one has a video. */
export const help = (origin: string) => ({
  NeedHelp: questions.map(([question, answer, queButton = '', page = ''], index) => ({
    ID: index + 1,
    question,
    answer,
    video: index ? '' : `${origin}/content/help.webm`,
    queButton,
    url: page && `${origin}/pages/${page}`,
  })),
})
