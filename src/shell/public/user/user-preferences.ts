// Choices that belong to the phone or to one of its users.

export { LandingChoice } from '../../mpin/landing-choice'
export { chooseChartSource } from '../../session/chart-source'
export { chooseFontSize, fontSizes } from '../../start/font-size'
export { chooseTheme, themes } from '../../start/theme'
