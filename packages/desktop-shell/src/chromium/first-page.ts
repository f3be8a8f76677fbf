import type { Chromium } from './chromium-process.ts'
import type { DebuggingSession } from './debugging-connection.ts'

type Target = { targetId: string; type: string }

export type FirstPage = { session: DebuggingSession; targetId: string }

const firstPageOf = (browser: DebuggingSession): Promise<Target> =>
  new Promise((resolve, reject) => {
    const stop = browser.on<{ targetInfo: Target }>('Target.targetCreated', ({ targetInfo }) => {
      if (targetInfo.type !== 'page') return
      stop()
      resolve(targetInfo)
    })
    browser.send('Target.setDiscoverTargets', { discover: true }).catch(reject)
  })

/** Waits for the window that the browser opens by itself, and attaches to its page. */
export const attachToFirstPage = async ({
  connection,
  ended,
  lastWords,
}: Chromium): Promise<FirstPage> => {
  const page = firstPageOf(connection).catch(() => undefined)
  const target = await Promise.race([page, ended])
  if (!target) {
    const { DISPLAY: display = '' } = process.env
    const failure = `The browser ended before it opened a window on the display "${display}"`
    throw new Error(`${failure}\n${await lastWords}`)
  }
  const { sessionId } = await connection.send<{ sessionId: string }>('Target.attachToTarget', {
    targetId: target.targetId,
    flatten: true,
  })
  return { session: connection.session(sessionId), targetId: target.targetId }
}
