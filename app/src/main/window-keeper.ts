import type { DesktopWindow } from '@kavrix/desktop-shell'

/** Keeps one window at most: it opens when it is first needed, and again after it was closed. */
export type WindowKeeper = {
  show(): Promise<void>
  /** Like `show`, for notices that nobody waits for. */
  bringToFront(): void
}

export const createWindowKeeper = (open: () => Promise<DesktopWindow>): WindowKeeper => {
  let current: Promise<DesktopWindow> | undefined

  const openAndFollow = async (): Promise<DesktopWindow> => {
    try {
      const window = await open()
      window.onClosed(() => {
        current = undefined
      })
      return window
    } catch (error) {
      current = undefined
      throw error
    }
  }

  const show = async (): Promise<void> => {
    current ??= openAndFollow()
    const window = await current
    if (window.isMinimized()) window.restore()
    window.focus()
  }

  return {
    show,
    bringToFront: () =>
      void show().catch((error: unknown) => {
        console.error('Could not show the Kavrix window', error)
      }),
  }
}
