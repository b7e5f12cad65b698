import {
  AreaSeries,
  CandlestickSeries,
  createChart,
  CrosshairMode,
  LineSeries,
  LineStyle,
  type AutoscaleInfo,
  type IPriceLine,
  type ISeriesApi,
  type SeriesType,
  type Time,
  type UTCTimestamp,
} from 'lightweight-charts'
import { figureText, isIntraday, momentText, wallClock, type Bar } from './price-points'
import type { Tokens } from './use-chart'

export interface PriceSettings {
  kind: 'candles' | 'line' | 'area'
  decimals: number
  interactive: boolean
  reference?: number
  timeText?: (time: Date) => string
}

const seriesTypes = { candles: CandlestickSeries, line: LineSeries, area: AreaSeries }

/** Draws prices over time. `settings` is read on every redraw; `onPoint` gets the bar under the crosshair. */
export function drawPrices(
  host: HTMLElement,
  token: Tokens,
  settings: Readonly<PriceSettings>,
  onPoint: (bar: Bar | undefined, moment: string) => void,
) {
  const chart = createChart(host, {
    autoSize: true,
    // The library's licence requires this link, and the notice at the foot of the side menu.
    layout: { attributionLogo: true, background: { color: 'transparent' } },
    rightPriceScale: {
      borderVisible: false,
      entireTextOnly: true,
      scaleMargins: { top: 0.12, bottom: 0.12 },
    },
    timeScale: {
      borderVisible: false,
      allowBoldLabels: false,
      fixLeftEdge: true,
      fixRightEdge: true,
      lockVisibleTimeRangeOnResize: true,
      // Thousands of bars have to fit into a phone's width.
      minBarSpacing: 0.01,
    },
    grid: { vertLines: { visible: false } },
  })
  let series: ISeriesApi<SeriesType> | undefined
  let referenceLine: IPriceLine | undefined
  let bars: Bar[] = []
  let intraday = true

  /** A reference of 0 is a price that hasn't arrived yet; drawing it would flatten the chart. */
  const reference = () => (Number.isFinite(settings.reference) && settings.reference) || undefined
  const dataOf = (bar: Bar) => {
    const time = bar.time as UTCTimestamp
    return settings.kind === 'candles' ? { ...bar, time } : { time, value: bar.close }
  }

  function includeReference(original: () => AutoscaleInfo | null): AutoscaleInfo | null {
    const [info, price] = [original(), reference()]
    if (!info?.priceRange || price === undefined) return info
    const { minValue, maxValue } = info.priceRange
    return {
      ...info,
      priceRange: { minValue: Math.min(minValue, price), maxValue: Math.max(maxValue, price) },
    }
  }

  function restyle() {
    const { interactive, decimals, timeText } = settings
    const crosshairLine = { color: token('faint'), labelBackgroundColor: token('accent-fill') }
    chart.applyOptions({
      layout: { textColor: token('soft'), fontFamily: token('font'), fontSize: parseFloat(token('tiny')) },
      grid: { horzLines: { color: token('line') } },
      crosshair: {
        mode: interactive ? CrosshairMode.Magnet : CrosshairMode.Hidden,
        horzLine: crosshairLine,
        vertLine: crosshairLine,
      },
      // A vertical drag always belongs to the page around the chart.
      handleScroll: interactive && { vertTouchDrag: false, horzTouchDrag: true, pressedMouseMove: true },
      handleScale: interactive,
      localization: { locale: 'en-IN', timeFormatter: (time: Time) => momentText(time as number, intraday) },
      timeScale: {
        timeVisible: intraday,
        tickMarkFormatter: (time: Time) => timeText?.(wallClock(time as number)) ?? null,
      },
    })

    const [up, down, line] = [token('up-fill'), token('down-fill'), token('series')]
    const colours = {
      candles: { upColor: up, wickUpColor: up, downColor: down, wickDownColor: down, borderVisible: false },
      line: { color: line, lineWidth: 2 as const },
      area: { lineColor: line, lineWidth: 2 as const, topColor: `${line}55`, bottomColor: `${line}00` },
    }
    series?.applyOptions({
      ...colours[settings.kind],
      priceFormat: {
        type: 'custom',
        minMove: 1 / 10 ** decimals,
        formatter: (price: number) => figureText(price, decimals),
      },
    })
    showReference()
  }

  function showReference() {
    const price = reference()
    referenceLine?.applyOptions({
      price: price ?? 0,
      lineVisible: price !== undefined,
      color: token('faint'),
    })
    // Setting the provider again makes the library work out the price range anew.
    series?.applyOptions({ autoscaleInfoProvider: includeReference })
  }

  /** Replaces all bars and shows their whole range. */
  function show(all: Bar[]) {
    bars = all
    intraday = isIntraday(bars)
    redraw()
  }

  /** Draws the bars, live ones included, as the kind of chart that is set now. */
  function redraw() {
    if (series) chart.removeSeries(series)
    series = chart.addSeries(seriesTypes[settings.kind], { priceLineVisible: false })
    referenceLine = series.createPriceLine({ price: 0, lineStyle: LineStyle.Dashed, axisLabelVisible: false })
    restyle()
    series.setData(bars.map(dataOf))
    chart.priceScale('right').setAutoScale(true)
    chart.timeScale().fitContent()
  }

  /** Replaces the last bar or appends one. Older bars are ignored. */
  function update(bar: Bar) {
    const lastTime = bars.at(-1)?.time ?? -Infinity
    if (bar.time < lastTime) return
    if (bar.time === lastTime) bars.pop()
    bars.push(bar)
    series?.update(dataOf(bar))
    if (bar.time > lastTime && !settings.interactive) chart.timeScale().fitContent()
  }

  // A chart that was drawn while hidden had no width to fit its bars into.
  let hasWidth = false
  chart.timeScale().subscribeSizeChange((width) => {
    if (!hasWidth) chart.timeScale().fitContent()
    hasWidth = width > 0
  })

  chart.subscribeCrosshairMove(({ logical, time }) => {
    const bar =
      settings.interactive && time !== undefined && logical !== undefined ? bars[logical] : undefined
    onPoint(bar, bar ? momentText(bar.time, intraday) : '')
  })

  return { show, redraw, update, showReference, restyle, destroy: () => chart.remove() }
}
