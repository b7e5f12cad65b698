// What several screens work out of the same records, and must work out alike.

export { asHeld, blockedUnitsOf, headlineReturn, takesMode, unitsOf } from './funds'
export { issuesOf, type ListedIssue } from './public-issues'
export { averageTradePrice } from './trades'
