import { marginPlusParams } from '@/services/records/order-limits'

/** A trigger within 3 % and a target within 5 %, in a band of 20 % around the last price. */
export const limitsRow = marginPlusParams({
  nIsMatching: '1',
  nDecimalLocator: '100',
  nMinDiffTriggerPricePercentage: '300',
  nMinDiffLimitPricePercentage: '20',
  nMinDiffLimitTriggerPricePercentage: '10',
  nProfitPricePercentage: '500',
  nDPRPercentage: '2000',
  nDPRValidationOn: '1',
  PriceTick: '5',
  nProductType: '1',
})
