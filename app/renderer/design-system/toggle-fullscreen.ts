/** Mobile Safari gives full screen to a video alone, and by a method of its own. */
type FullscreenElement = HTMLElement & { webkitEnterFullscreen?: () => void }

/** The key that ends full screen reaches the page as well, where it would close a dialog. */
function keepEscapeFromPage(event: KeyboardEvent): void {
  if (event.key === 'Escape' && document.fullscreenElement) event.stopImmediatePropagation()
}

/** Leaves full screen, or gives it to the first of the elements that may have it. */
export async function toggleFullscreen(...elements: (FullscreenElement | null)[]): Promise<void> {
  if (document.fullscreenElement) return document.exitFullscreen().catch(() => {})
  // Added once, however often it is asked for.
  window.addEventListener('keydown', keepEscapeFromPage, { capture: true })
  for (const element of elements) {
    try {
      if (element?.requestFullscreen) return await element.requestFullscreen()
      if (element?.webkitEnterFullscreen) return element.webkitEnterFullscreen()
    } catch {
      // Refused: the next element may be allowed what this one is not.
    }
  }
}
