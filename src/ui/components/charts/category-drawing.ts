import {
  ArcElement,
  BarController,
  BarElement,
  CategoryScale,
  Chart,
  DoughnutController,
  LinearScale,
  LineController,
  LineElement,
  PointElement,
  type ChartConfiguration,
  type Plugin,
} from 'chart.js'
import { toneToken, type CategoryData } from './category-data'
import type { Tokens } from './use-chart'

Chart.register(BarController, BarElement, CategoryScale, LinearScale)
Chart.register(LineController, LineElement, PointElement, DoughnutController, ArcElement)

/** Draws bars or a doughnut. `data` is read on every redraw. */
export function drawCategories(canvas: HTMLCanvasElement, token: Tokens, data: Readonly<CategoryData>) {
  let chart: Chart | undefined

  function draw(animated: boolean) {
    chart?.destroy()
    const config = (
      data.kind === 'doughnut' ? doughnut(data, token) : bars(data, token, canvas)
    ) as ChartConfiguration
    const moves = animated && !matchMedia('(prefers-reduced-motion: reduce)').matches
    config.options = {
      ...config.options,
      locale: 'en-IN',
      maintainAspectRatio: false,
      events: [],
      animation: moves && { duration: 500, easing: 'easeOutQuart' },
    }
    chart = new Chart(canvas, config)
  }

  draw(true)
  return { restyle: () => draw(false), destroy: () => chart?.destroy() }
}

// The library adds listeners to the arrays it is given, so both charts hand it copies.

function doughnut({ categories, series }: CategoryData, token: Tokens): ChartConfiguration<'doughnut'> {
  const data = (series[0]?.values ?? []).map((value) => value ?? 0)
  const backgroundColor = categories.map((_, at) => token(toneToken(at)))
  return {
    type: 'doughnut',
    data: { labels: [...categories], datasets: [{ data, backgroundColor, borderWidth: 0 }] },
    options: { cutout: '62%' },
  }
}

function bars(
  data: CategoryData,
  token: Tokens,
  canvas: HTMLCanvasElement,
): ChartConfiguration<'bar' | 'line'> {
  const horizontal = data.kind === 'horizontal-bars'
  const font = { family: token('font'), size: parseFloat(token('tiny')) }
  const color = token('soft')
  const axis = (title?: string) => ({
    grid: { display: false },
    border: { display: false },
    title: { display: !!title, text: title, color, font, padding: 6 },
  })
  const valueTicks = { color, font, maxTicksLimit: 4 }
  const texts = valueTexts(data, token, canvas)

  const categoryAxis = {
    ...axis(data.categoryTitle),
    ticks: { color, font, maxRotation: 0, autoSkipPadding: 8 },
  }
  const valueAxis = {
    ...axis(data.valueTitle),
    display: !data.series.some((series) => series.texts),
    beginAtZero: true,
    ticks: valueTicks,
  }
  const percentAxis = {
    ...axis(),
    display: 'auto' as const,
    position: 'right' as const,
    axis: 'y' as const,
    ticks: { ...valueTicks, callback: (value: string | number) => `${+Number(value).toFixed(2)}%` },
  }

  const datasets = data.series.map(({ values, percentLine, tone }, at) => {
    const fill = token(toneToken(at, tone))
    const common = { data: [...values], backgroundColor: fill, borderColor: fill }
    return percentLine
      ? { ...common, type: 'line' as const, yAxisID: 'percent', order: -1, borderWidth: 2, pointRadius: 0 }
      : { ...common, maxBarThickness: horizontal ? 14 : 32, borderRadius: 2 }
  })

  return {
    type: 'bar',
    data: { labels: data.categories.map((name) => name.split('\n')), datasets },
    options: {
      indexAxis: horizontal ? 'y' : 'x',
      layout: { padding: horizontal ? { right: texts.room } : { top: texts.room } },
      scales: horizontal
        ? { x: valueAxis, y: categoryAxis }
        : { x: categoryAxis, y: valueAxis, percent: percentAxis },
    },
    plugins: [texts.plugin],
  }
}

/** A plugin that writes each bar's text above it or to its right, and the room in pixels that the texts need. */
function valueTexts({ kind, series }: CategoryData, token: Tokens, canvas: HTMLCanvasElement) {
  const horizontal = kind === 'horizontal-bars'
  const gap = 4
  const font = `500 ${token('tiny')} ${token('font')}`
  const color = token('text')
  const ctx = canvas.getContext('2d')!
  ctx.font = font
  const sizes = series
    .flatMap(({ texts = [] }) => texts)
    .map((text) => 2 * gap + (horizontal ? ctx.measureText(text).width : parseFloat(token('tiny'))))

  const plugin: Plugin<'bar' | 'line'> = {
    id: 'valueTexts',
    afterDatasetsDraw(chart) {
      ctx.save()
      ctx.font = font
      ctx.fillStyle = color
      ctx.textAlign = horizontal ? 'left' : 'center'
      ctx.textBaseline = horizontal ? 'middle' : 'bottom'
      series.forEach(({ texts }, index) =>
        chart.getDatasetMeta(index).data.forEach((bar, at) => {
          const text = texts?.[at]
          if (!text) return
          // The text of a negative bar stands at the zero line, clear of the category labels.
          const { x, y, base = horizontal ? x : y } = bar as typeof bar & { base?: number }
          if (horizontal) return ctx.fillText(text, Math.max(x, base) + gap, y)
          const half = ctx.measureText(text).width / 2
          ctx.fillText(text, Math.min(Math.max(x, half), chart.width - half), Math.min(y, base) - gap)
        }),
      )
      ctx.restore()
    },
  }
  return { plugin, room: Math.max(0, ...sizes) }
}
