export * as clsTradingMethod from './trading-method'
