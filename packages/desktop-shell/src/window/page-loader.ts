import type { DebuggingSession } from '../chromium/index.ts'
import { createListeners } from '../listeners.ts'
import { type PageAddresses, START_PATH } from '../page/index.ts'
import type { DesktopWindow, WindowContents } from '../platform.ts'
import type { PageFrames } from './page-frames.ts'

export type PageLoader = Pick<DesktopWindow, 'load' | 'onReadyToShow'> &
  Pick<WindowContents, 'isLoading' | 'onFinishedLoading' | 'onPageReplaced'>

export type PageLoaderOptions = {
  session: DebuggingSession
  mainFrame: string
  frames: PageFrames
  addresses: PageAddresses
}

/** Loads pages into the window, and tells when they have arrived and when they are painted. */
export const createPageLoader = ({
  session,
  mainFrame,
  frames,
  addresses,
}: PageLoaderOptions): PageLoader => {
  const readyToShow = createListeners<[]>()
  const finishedLoading = createListeners<[]>()
  const pageReplaced = createListeners<[]>()
  let isLoading = true
  let hasShownPage = false

  // The start document is no page of the application's. Its address may never have been told.
  const showsPage = (): boolean => frames.mainUrl()?.endsWith(START_PATH) === false

  session.on<{ frameId: string }>('Page.frameStartedLoading', ({ frameId }) => {
    if (frameId === mainFrame) isLoading = true
  })
  session.on<{ frame: { id: string } }>('Page.frameNavigated', ({ frame }) => {
    if (frame.id !== mainFrame) return
    if (!showsPage()) hasShownPage = false
    pageReplaced.call()
  })
  // A page that has crashed hears nothing until somebody loads it again.
  session.on('Inspector.targetCrashed', () => {
    isLoading = true
  })
  // A step inside the document starts loading as well, but brings no load event.
  session.on<{ frameId: string }>('Page.frameStoppedLoading', ({ frameId }) => {
    if (frameId !== mainFrame || !showsPage()) return
    isLoading = false
    // Going back must not lead to the start document.
    if (!hasShownPage) session.send('Page.resetNavigationHistory').catch(() => {})
    hasShownPage = true
    finishedLoading.call()
  })
  session.on<{ name: string; frameId: string }>('Page.lifecycleEvent', ({ name, frameId }) => {
    if (name === 'firstPaint' && frameId === mainFrame && showsPage()) readyToShow.call()
  })

  return {
    async load(url) {
      isLoading = true
      const { errorText } = await session.send<{ errorText?: string }>('Page.navigate', {
        url: addresses.toBrowser(url),
      })
      if (errorText) throw new Error(`${url} could not be loaded: ${errorText}`)
    },
    isLoading: () => isLoading,
    onReadyToShow: readyToShow.add,
    onFinishedLoading: finishedLoading.add,
    onPageReplaced: pageReplaced.add,
  }
}
