/*
 * Controls the browser window over the debugging session: it reveals a held window, brings back a
 * minimized one, leaves full screen and keeps the page at its minimum size. Resize events restart
 * a timer, and keepMinimumSize runs once they pause. That check also records whether the window
 * was maximized, which leaveFullScreen reads later.
 */
import type { DebuggingSession } from '../chromium/index.ts'
import type { HeldWindow, Place } from '../display/index.ts'
import type { WindowOptions } from '../platform.ts'

/** A person who drags an edge isn't fought while the edge moves. */
const RESIZE_PAUSE_MILLISECONDS = 150

type Bounds = {
  left: number
  top: number
  width: number
  height: number
  windowState: 'normal' | 'minimized' | 'maximized' | 'fullscreen'
}

type PageSize = { clientWidth: number; clientHeight: number }

export type WindowFrame = {
  /** Opens a held window in the middle of the screen. Any other has been in sight from the start. */
  show(): Promise<void>
  restore(): Promise<void>
  /** Back to the size that the window had before. */
  leaveFullScreen(): Promise<void>
}

export const createWindowFrame = (
  session: DebuggingSession,
  { minimumWidth, minimumHeight }: WindowOptions,
  held: HeldWindow | undefined,
): WindowFrame => {
  const read = () =>
    session.send<{ windowId: number; bounds: Bounds }>('Browser.getWindowForTarget')

  // Only the bounds that are given change; the others stay as they are.
  const change = async (bounds: Partial<Bounds>): Promise<void> => {
    const { windowId } = await read()
    await session.send('Browser.setWindowBounds', { windowId, bounds })
  }

  /** Without a desktop, only this call tells the browser where its window is. */
  const moveToMiddle = async (): Promise<Place> => {
    const [{ bounds }, { result }] = await Promise.all([
      read(),
      session.send<{ result: { value: [number, number] } }>('Runtime.evaluate', {
        expression: '[screen.availWidth, screen.availHeight]',
        returnByValue: true,
      }),
    ])
    const [width, height] = result.value
    // On a screen 1920 wide, a window of 1200 gets left = 360. One larger than the screen would
    // get a negative place, so it starts at 0.
    const place = {
      left: Math.max(0, Math.round((width - bounds.width) / 2)),
      top: Math.max(0, Math.round((height - bounds.height) / 2)),
    }
    await change(place)
    return place
  }

  let hidden = held
  let wasMaximized = false

  const keepMinimumSize = async (): Promise<void> => {
    const [{ bounds }, { cssVisualViewport: page }] = await Promise.all([
      read(),
      session.send<{ cssVisualViewport: PageSize & { zoom?: number } }>('Page.getLayoutMetrics'),
    ])
    // Full screen and minimized leave the note alone, so it still tells the state from before
    // them.
    if (['normal', 'maximized'].includes(bounds.windowState)) {
      wasMaximized = bounds.windowState === 'maximized'
    }
    // The page is measured in its own pixels, which zoom enlarges. With a minimum of 800, a page
    // of 600 at zoom 1.25 covers 750, so the window grows by 50. Adding to the outer size leaves
    // room for whatever surrounds the page.
    const zoom = page.zoom ?? 1
    const missingWidth = Math.max(0, Math.ceil(minimumWidth - page.clientWidth * zoom))
    const missingHeight = Math.max(0, Math.ceil(minimumHeight - page.clientHeight * zoom))
    if (bounds.windowState !== 'normal' || missingWidth + missingHeight === 0) return
    await change({ width: bounds.width + missingWidth, height: bounds.height + missingHeight })
  }

  let timer: NodeJS.Timeout | undefined
  session.on('Page.frameResized', () => {
    clearTimeout(timer)
    timer = setTimeout(() => void keepMinimumSize().catch(() => {}), RESIZE_PAUSE_MILLISECONDS)
  })

  return {
    async show() {
      // Taken and cleared before the first await, so a second call can't release the same window
      // again.
      const window = hidden
      hidden = undefined
      let place = { left: 0, top: 0 }
      try {
        if (window) place = await moveToMiddle()
      } finally {
        // Whatever has failed, a window that nobody sees would be worse.
        window?.release(place)
      }
    },
    async leaveFullScreen() {
      if ((await read()).bounds.windowState !== 'fullscreen') return
      // Copied first, because the change to normal resizes the page, and the check that follows
      // may overwrite wasMaximized.
      const isMaximizedAgain = wasMaximized
      await change({ windowState: 'normal' })
      if (isMaximizedAgain) await change({ windowState: 'maximized' })
    },
    async restore() {
      const { bounds } = await read()
      if (bounds.windowState === 'minimized') await change({ windowState: 'normal' })
    },
  }
}
