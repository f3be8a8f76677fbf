/*
 * Waits until the playback store reports a ready picture or an error, then opens one session,
 * feeds it project versions and closes it at most once. The worker gets the start message first,
 * then the current project, and the device context whenever it has been collected. Project changes
 * run through a burst limiter into a sender that drops repeats. The `session` variable in
 * `startSessionTrace` ties these together: while it is undefined, changes and page events send
 * nothing.
 */
import type { Composition } from '@kavrix/editor-document'

import { getDeviceBudgets } from '../../device/index.ts'
import type { PreviewIntentStore } from '../../preview/intent/index.ts'
import { collectDeviceProfile } from './device-profile.ts'
import type { TracedApp, TracedEngine } from './device-profile.ts'
import { traceReleaseName, uuidV7 } from './identifiers.ts'
import { flushWhileLive, handOverTrace, streamTrace } from './live-trace.ts'
import type { LiveTrace } from './live-trace.ts'
import { tracePage } from './trace-page.ts'
import type { TraceAccount, TracePage } from './trace-page.ts'

export type SessionTraceOptions = {
  account: TraceAccount
  app: TracedApp
  surface: string
  projectId?: string
  playback: Pick<PreviewIntentStore, 'subscribe' | 'getState'>
  project: () => Composition
  /** Tells another project from another version of the same one. */
  projectKey?: () => string | null
  subscribeProject: (listener: () => void) => () => void
  engine: TracedEngine
}

const BURST_END_MS = 500

type Session = { trace: LiveTrace; sendProject: () => void; contextSent: Promise<void> }

/**
 * Compares projects by object identity, so an edit must yield a new object to be sent. `switched`
 * is true for the first project and whenever the key differs from the last one: keys a, a, b give
 * true, false, true.
 */
const createProjectSender = (options: SessionTraceOptions, trace: LiveTrace): (() => void) => {
  const { post, sessionId } = trace.open
  let last: { project: Composition; key: unknown } | undefined
  return () => {
    if (trace.state !== 'live') return
    try {
      const project = options.project()
      if (project === last?.project) return
      const key = options.projectKey ? options.projectKey() : options.projectId
      const switched = !last || key !== last.key
      last = { project, key }
      post({ type: 'project', sessionId, json: JSON.stringify(project), switched })
    } catch {
      // There is no project to show yet.
    }
  }
}

/** Writing out a large project takes longer than a pointer move may: of a drag, its first and last version go. */
const createBurstSender = (send: () => void) => {
  let timer: ReturnType<typeof setTimeout> | undefined
  const flush = (): void => {
    // Without a running timer no change is pending, so a flush from outside sends nothing.
    if (timer === undefined) return
    clearTimeout(timer)
    timer = undefined
    send()
  }
  // The first change goes out at once and each later one restarts the timer. Changes at 0, 200 and
  // 400 ms send at 0 and at 900.
  const changed = (): void => {
    if (timer === undefined) send()
    clearTimeout(timer)
    timer = setTimeout(flush, BURST_END_MS)
  }
  return { changed, flush }
}

const openSession = (options: SessionTraceOptions, page: TracePage): Session | undefined => {
  const { account, app, engine, surface, projectId } = options
  const userId = account.credentials()?.userId
  // The caller has already stopped waiting for playback, so a preview that starts without a user
  // stays untraced.
  if (userId === undefined) return undefined
  const post = page.connect(account)
  const sessionId = uuidV7()
  const release = traceReleaseName(app.release)
  const record = { surface, ...(projectId && { projectId }), release }
  post({ type: 'start', sessionId, userId, record, budget: getDeviceBudgets().cpu.traceBuffer })
  console.info(`[engine-trace] started ${sessionId}`)
  const trace = streamTrace(page, post, sessionId)
  const sendProject = createProjectSender(options, trace)
  sendProject()
  // Runs beside the preview. A failed collection becomes a context holding the error text, so
  // `contextSent` still leads to a context message.
  const contextSent = collectDeviceProfile(engine, { ...app, release })
    .catch((error: unknown) => ({ error: String(error), app: { release } }))
    .then((context) => post({ type: 'context', sessionId, context }))
  return { trace, sendProject, contextSent }
}

const closeSession = ({ trace, contextSent }: Session, isUnloading: boolean): void => {
  const { post, sessionId } = trace.open
  if (isUnloading) handOverTrace(trace, 'end')
  else {
    // The end message waits for the context, so the worker gets them in that order. An unloading
    // page may not live to run that callback and hands over at once instead.
    flushWhileLive(trace)
    void contextSent.then(() => post({ type: 'end', sessionId, firstUnclaimedSeq: 0 }))
  }
  trace.stop()
}

/** Records a preview from its first picture or error on. It never fails the preview. */
export const startSessionTrace = (
  options: SessionTraceOptions,
  page = tracePage,
): { end: () => void } => {
  const { playback } = options
  const listening = new AbortController()
  const { signal } = listening
  let session: Session | undefined
  page.resume(options.account)

  const stopWaiting = playback.subscribe(() => {
    const { ready, error } = playback.getState()
    if (!ready && error === undefined) return
    // Unsubscribes before opening, so a failed opening is not tried again at the next playback
    // change.
    stopWaiting()
    try {
      session = openSession(options, page)
    } catch {
      // Without a worker there is no trace.
    }
  })
  const versions = createBurstSender(() => session?.sendProject())
  const stopFollowing = options.subscribeProject(versions.changed)

  const end = (isUnloading: boolean): void => {
    // The abort signal doubles as the mark that the trace has ended: a second call returns here,
    // and aborting also removes both page listeners.
    if (signal.aborted) return
    listening.abort()
    stopWaiting()
    stopFollowing()
    // Must come before closing, because the sender ignores projects once the trace is no longer
    // live.
    versions.flush()
    if (session) closeSession(session, isUnloading)
  }
  const flushWhenHidden = (): void => {
    if (!session || !document.hidden) return
    versions.flush()
    handOverTrace(session.trace, 'flush')
  }
  document.addEventListener('visibilitychange', flushWhenHidden, { signal })
  window.addEventListener('pagehide', () => end(true), { signal })
  return { end: () => end(false) }
}
