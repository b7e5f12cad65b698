/** Returns an element's scroll container: the page's `IonContent`, or a part of the page with a scroll bar of its own. */
export async function scrollerOf(element: Element): Promise<HTMLElement | undefined> {
  const content = element.closest('ion-content')
  // The children of an IonContent have no computed styles until it is ready.
  const whole = await content?.getScrollElement()
  for (let at = element.parentElement; at && at !== content; at = at.parentElement)
    if (/auto|scroll/.test(getComputedStyle(at).overflowY)) return at
  return whole
}
