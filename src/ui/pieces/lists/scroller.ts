/** What scrolls around an element: the page's `IonContent`, or a part of the page with a scroll bar of its own. */
export async function scrollerOf(element: Element): Promise<HTMLElement | undefined> {
  for (let at = element.parentElement; at; at = at.parentElement) {
    if (at.localName === 'ion-content') return (at as HTMLIonContentElement).getScrollElement()
    if (/auto|scroll/.test(getComputedStyle(at).overflowY)) return at
  }
}
