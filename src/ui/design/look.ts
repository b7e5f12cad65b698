const body = () => document.body.classList

export function showDark(dark: boolean) {
  body().toggle('dark', dark)
  const page = getComputedStyle(document.body).getPropertyValue('--z-page')
  document.querySelector('meta[name=theme-color]')?.setAttribute('content', page.trim())
}

export const showLargeFont = (large: boolean) => void body().toggle('fontsize-lg', large)
