/*
 * Turns the problems of an engine session into reports and hands them to the `send` callback. Each
 * reporting method builds a draft with a helper of engine-events, decides whether it repeats an
 * earlier one, and posts it to an outbox, which counts it, fills in its source kind and sends it
 * through engineReportOf. Breaches are held back by time, other problems by identity, except cache
 * errors, which are posted each time. The outbox also holds the media references and case tags; a
 * change to them shows in the reports sent afterwards.
 */
import type { MediaReference } from '@kavrix/editor-document'

import type { EngineCapabilityIssue, MediaOpenError, MissingMediaUse } from '../../opening/index.ts'
import type { PreviewIssue } from '../../preview/intent/index.ts'
import type { TraceBreach } from '../../trace/index.ts'
import {
  breachEvent,
  cacheFailureEvent,
  importIssueEvent,
  mediaFailureEvent,
  missingMediaEvent,
  previewFailureEvent,
  previewIssueEvent,
  supportEvent,
} from './engine-events.ts'
import type { CacheFailure, EventDraft, ImportIssue } from './engine-events.ts'
import { engineReportOf } from './engine-report.ts'
import type { EngineReport } from './engine-report.ts'

const MAX_REPORTS_PER_SESSION = 50
const REPORT_REPEAT_MS = 60_000

type EngineReporterOptions = {
  send: (report: EngineReport) => void
  projectId?: string
  user?: () => EngineReport['user']
  media: readonly MediaReference[]
  now?: () => number
}

export type EngineErrorReporter = {
  breach: (breach: TraceBreach) => void
  previewErrors: (issues: readonly PreviewIssue[]) => void
  previewFailure: (error: unknown) => void
  setCaseTags: (tags: Readonly<Record<string, string>>) => void
  addMedia: (references: readonly MediaReference[]) => void
  importIssues: (issues: readonly ImportIssue[]) => void
  engineSupport: (features: readonly EngineCapabilityIssue[]) => void
  blockCacheError: (error: CacheFailure) => void
  mediaFailures: (failures: readonly MediaOpenError[]) => void
  missingMedia: (uses: readonly MissingMediaUse[]) => void
}

/** Counts every event, and sends them until the session's share is used up. */
const createOutbox = ({ send, projectId, user, media }: EngineReporterOptions) => {
  const startedAt = new Date().toISOString()
  // Keyed by event code. A repeat that postOnce drops never arrives here, so `seen` does not
  // include it, but it does include suppressed breaches and events past the session's limit.
  const counts: Record<string, { seen: number; sent: number }> = {}
  let eventsSent = 0
  const outbox = {
    references: new Map(media.map((reference) => [reference.id, reference])),
    caseTags: {} as Record<string, string>,
    // A suppressed event raises `seen` but uses none of the session's share: three equal breaches
    // within a minute leave seen 3 and sent 1.
    post(draft: EventDraft, isSuppressed = false): void {
      const count = (counts[draft.code] ??= { seen: 0, sent: 0 })
      count.seen += 1
      if (isSuppressed || eventsSent >= MAX_REPORTS_PER_SESSION) return
      // Both numbers go up before the report is built, so a report counts itself: the first of a
      // session says eventsSent 1.
      eventsSent += 1
      count.sent += 1
      const { assetId } = draft
      const reference = assetId === undefined ? undefined : outbox.references.get(assetId)
      // No asset gives 'none', an asset without a known reference 'unknown'. A kind that the draft
      // names wins over both.
      const assetKind = assetId === undefined ? 'none' : (reference?.kind ?? 'unknown')
      const event = { ...draft, sourceKind: draft.sourceKind ?? assetKind }
      // The counts keep changing after this report, so it gets its own copy.
      const session = { startedAt, counts: structuredClone(counts), eventsSent }
      const { caseTags } = outbox
      send(engineReportOf(event, { projectId, user: user?.(), reference, caseTags, session }))
    },
  }
  return outbox
}

export const createEngineErrorReporter = (options: EngineReporterOptions): EngineErrorReporter => {
  const { now = () => performance.now() } = options
  const outbox = createOutbox(options)
  const reported = new Set<string>()
  const breachTimes = new Map<string, number>()

  // Posts one event per code and identity for the life of the reporter. The key is kept even when
  // the outbox no longer sends.
  const postOnce = (identity: readonly unknown[], event: EventDraft): void => {
    const key = JSON.stringify([event.code, ...identity])
    if (reported.has(key)) return
    reported.add(key)
    outbox.post(event)
  }

  return {
    breach(breach) {
      // Breaches of other kinds are dropped before the outbox and are not counted either.
      if (breach.kind !== 'correctness') return
      const event = breachEvent(breach)
      const key = JSON.stringify([event.code, event.cause, event.sourceKind, event.assetId])
      // Only a breach that is sent renews the time, so a steady one is sent about once a minute:
      // at 0 s it goes out, at 59 s it is held back, at 60 s it goes out again.
      const isRepeat = now() - (breachTimes.get(key) ?? -Infinity) < REPORT_REPEAT_MS
      if (!isRepeat) breachTimes.set(key, now())
      outbox.post(event, isRepeat)
    },
    previewErrors(issues) {
      for (const issue of issues) {
        postOnce(['preview', issue.assetId, issue.itemId], previewIssueEvent(issue))
      }
    },
    previewFailure(error) {
      const event = previewFailureEvent(error)
      // The message belongs to the identity, so failures with different messages are both posted.
      postOnce(['preview-failure', event.message], event)
    },
    // Replaces the earlier tags as a whole, with a copy that later changes by the caller do not
    // reach.
    setCaseTags: (tags) => void (outbox.caseTags = { ...tags }),
    addMedia(references) {
      for (const reference of references) outbox.references.set(reference.id, reference)
    },
    importIssues(issues) {
      for (const issue of issues.filter(({ severity }) => severity === 'error')) {
        postOnce(['import', issue.path, issue.details], importIssueEvent(issue))
      }
    },
    engineSupport(features) {
      // The code alone is the identity here: two features with the same code give one event.
      for (const feature of features) postOnce(['support'], supportEvent(feature))
    },
    blockCacheError: (error) => outbox.post(cacheFailureEvent(error)),
    mediaFailures(failures) {
      for (const failure of failures)
        postOnce(['media', failure.assetId], mediaFailureEvent(failure))
    },
    missingMedia(uses) {
      // One event covers the uses of an asset passed in this call; a later call for the same asset
      // posts nothing, even with new uses.
      for (const [assetId, usesOfAsset] of Map.groupBy(uses, (use) => use.assetId)) {
        postOnce(['missing-media', assetId], missingMediaEvent(usesOfAsset))
      }
    },
  }
}
