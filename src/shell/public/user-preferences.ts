// Choices that belong to the phone or to one of its users.

export { LandingChoice } from '../mpin/landing-choice'
export { chooseChartSource } from '../session/chart-source'
export { chooseFontSize } from '../start/font-size'
export { chooseTheme } from '../start/theme'
