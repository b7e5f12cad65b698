/** What scrolls around an element: the page's `IonContent`, or a part of the page with a scroll bar of its own. */
export async function scrollerOf(element: Element): Promise<HTMLElement | undefined> {
  const content = element.closest('ion-content')
  // What stands in an IonContent has no styles before that is ready.
  const whole = await content?.getScrollElement()
  for (let at = element.parentElement; at && at !== content; at = at.parentElement)
    if (/auto|scroll/.test(getComputedStyle(at).overflowY)) return at
  return whole
}
