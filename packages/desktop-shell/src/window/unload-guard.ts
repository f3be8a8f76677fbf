import { setTimeout as wait } from 'node:timers/promises'

import type { DebuggingSession } from '../chromium/index.ts'
import { createListeners } from '../listeners.ts'
import type { Unsubscribe } from '../platform.ts'

/** Long enough for a busy page on a slow computer, whose work would be lost. */
const PATIENCE_MILLISECONDS = 30_000

export type UnloadGuard = {
  /** Asks the page to close. False when it stays open after all. */
  requestClose(): Promise<boolean>
  onRefused(decide: () => Promise<boolean>): Unsubscribe
}

export type UnloadGuardOptions = {
  session: DebuggingSession
  mainFrame: string
  closed: Promise<void>
  endBrowser(): void
  /** False for a navigation that will not happen, so that nobody is asked about it. */
  mayNavigate(url: string): boolean
}

/**
 * The browser's own question would stop the page, and its work with it. So that question is answered
 * with "stay" at once, and what was refused is repeated when the person decides against the page.
 */
export const guardUnload = ({
  session,
  mainFrame,
  closed,
  mayNavigate,
  endBrowser,
}: UnloadGuardOptions): UnloadGuard => {
  const refused = createListeners<[], Promise<boolean>>()
  let navigationUrl: string | undefined
  let isOverridden = false
  let openQuestion: { isAboutClosing: boolean } | undefined
  let closingRefusals: (() => void)[] = []

  const repeat = async (url: string | undefined): Promise<void> => {
    isOverridden = true
    if (url === undefined) await session.send('Page.close')
    else await session.send('Page.navigate', { url })
  }

  const reportClosingRefused = (): void => {
    for (const report of closingRefusals) report()
    closingRefusals = []
  }

  const decide = async (url: string | undefined): Promise<void> => {
    if (url !== undefined && !mayNavigate(url)) return
    const isAboutClosing = url === undefined
    if (openQuestion) {
      // Another attempt while the question is open shares its answer.
      openQuestion.isAboutClosing ||= isAboutClosing
      return
    }
    const question = { isAboutClosing }
    openQuestion = question
    let overrides = false
    try {
      overrides = (await Promise.all(refused.call())).includes(true)
    } finally {
      openQuestion = undefined
      if (!overrides) reportClosingRefused()
    }
    if (overrides) await repeat(question.isAboutClosing ? undefined : url)
  }

  const answer = async (accept: boolean, url: string | undefined): Promise<void> => {
    // The browser ignores another close until it has taken this answer.
    await session.send('Page.handleJavaScriptDialog', { accept })
    if (!accept) await decide(url)
  }

  // A page that hangs can neither agree nor refuse.
  const endHungPage = async (): Promise<void> => {
    const answer = session.send('Runtime.evaluate', { expression: '0' }).catch(() => {})
    const timeIsUp = wait(PATIENCE_MILLISECONDS, 'time is up', { ref: false })
    if ((await Promise.race([answer, timeIsUp])) === 'time is up') endBrowser()
  }

  const noteNavigation = (event: { frameId: string; url: string }): void => {
    if (event.frameId === mainFrame) navigationUrl = event.url
  }
  const forgetNavigation = (): void => {
    navigationUrl = undefined
  }

  session.on('Page.frameScheduledNavigation', noteNavigation)
  session.on('Page.frameStartedNavigating', noteNavigation)
  session.on('Page.frameClearedScheduledNavigation', forgetNavigation)
  session.on('Page.frameStoppedLoading', forgetNavigation)
  session.on('Page.frameNavigated', () => {
    forgetNavigation()
    isOverridden = false
  })
  session.on<{ type: string }>('Page.javascriptDialogOpening', ({ type }) => {
    if (type !== 'beforeunload') return
    const url = navigationUrl
    const accept = isOverridden
    forgetNavigation()
    isOverridden = false
    answer(accept, url).catch((error: unknown) => console.error('Could not unload', error))
  })

  return {
    onRefused: refused.add,
    async requestClose() {
      const refusal = new Promise<false>((resolve) => {
        closingRefusals.push(() => resolve(false))
      })
      session.send('Page.close').catch(() => {})
      void endHungPage()
      return Promise.race([closed.then(() => true), refusal])
    },
  }
}
