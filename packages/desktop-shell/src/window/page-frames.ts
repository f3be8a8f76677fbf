/*
 * Keeps track of the address of each frame and of the frame that each script context belongs to,
 * fed by events of the debugging session. Looking up a context goes through both maps, from
 * context to frame and from frame to address, so an address that changes is right for all contexts
 * of the frame at once.
 */
import type { DebuggingSession } from '../chromium/index.ts'

/** Which frame a script runs in, and where that frame is. */
export type PageFrames = {
  /** The script context of the window's own document, while it has one. */
  mainContext(): number | undefined
  urlOfContext(context: number): string | undefined
  mainUrl(): string | undefined
}

type Frame = { id: string; url: string }
type Context = { id: number; auxData?: { frameId?: string; isDefault?: boolean } }

export const followPageFrames = (session: DebuggingSession, mainFrame: string): PageFrames => {
  const urls = new Map<string, string>()
  const frames = new Map<number, string>()
  let mainContext: number | undefined

  session.on<{ frame: Frame }>('Page.frameNavigated', ({ frame }) => urls.set(frame.id, frame.url))
  session.on<{ frameId: string; url: string }>('Page.navigatedWithinDocument', (event) =>
    urls.set(event.frameId, event.url),
  )
  session.on<{ frameId: string }>('Page.frameDetached', ({ frameId }) => urls.delete(frameId))
  session.on<{ context: Context }>('Runtime.executionContextCreated', ({ context }) => {
    const frame = context.auxData?.frameId
    if (!frame) return
    frames.set(context.id, frame)
    // Other contexts, such as isolated worlds, can share the main frame, but messages belong in
    // the default one.
    if (frame === mainFrame && context.auxData?.isDefault) mainContext = context.id
  })
  const forget = (context: number): void => {
    frames.delete(context)
    // The context of a new document may already have taken this place, and the late end of an old
    // one must not clear it.
    if (mainContext === context) mainContext = undefined
  }
  session.on<{ executionContextId: number }>('Runtime.executionContextDestroyed', (event) =>
    forget(event.executionContextId),
  )
  session.on('Runtime.executionContextsCleared', () => {
    frames.clear()
    mainContext = undefined
  })

  return {
    mainContext: () => mainContext,
    mainUrl: () => urls.get(mainFrame),
    urlOfContext: (context) => urls.get(frames.get(context) ?? ''),
  }
}
