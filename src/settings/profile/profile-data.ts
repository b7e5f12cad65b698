import { settings } from '@/core/settings'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'

/** The first letters of the first two words. Only letters, digits and "_" make words. */
export const getAcronymUserName = (name: string) =>
  (name.match(/\w+/g) ?? [])
    .map((word) => word[0])
    .join('')
    .slice(0, 2)

/** An account number with its last four characters. The mask does not tell how long it is. */
export const maskNumber = (text: unknown, mask: string) => `${mask}${String(text ?? '').slice(-4)}`

/** The names of the segments in which the account may trade. */
export const getExchange = () =>
  g.User.exchangesList
    .map((name) => clsTradingMethod.getExchangeNameDesc(clsTradingMethod.getMktSegFromApiExchangeName(name)))
    .filter(Boolean)

const updateText =
  'To update Mobile number Or Email ID, click on the button and follow the steps mentioned below.'
const updateSteps = [
  'Download the form & follow the instructions',
  'Fill details & sign the form.',
  'Send the form to the address mentioned in the form.',
]

/** How to change the registered number or address. */
export const updateHelp = () => {
  const { updateProfile, contentList } = settings.profileUpdate ?? {}
  return {
    updateProfile: updateProfile || updateText,
    contentList: Array.isArray(contentList) ? contentList : updateSteps,
  }
}
