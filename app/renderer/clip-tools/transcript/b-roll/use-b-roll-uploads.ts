/*
 * Takes a picked file through type check, preparation and probing to an upload or a trim request,
 * and tells each row how far its file is. The jobs live in the studio's store, which is read by
 * subscription. One slot object stands for the attempt in every store call: prepare comes first,
 * then fail, upload or askForTrim.
 */
import { useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import type { BrollClip } from '../../../editor/media/b-roll-clips.ts'
import { announceArrival } from '../../../features/clip-arrivals/index.ts'
import { useDesktopApp } from '../../../foundation/desktop-app/index.ts'
import {
  type BrollJob,
  type BrollSlot,
  isBrollFileType,
  playableFileOf,
  probeBrollFile,
} from '../../b-roll-jobs/index.ts'
import type { SourceRange } from '../../kept-time.ts'
import { useClipsStudio } from '../../studio/index.ts'
import { brollRowKey } from './placed-b-rolls.ts'

/** A video may outlast its sentence by this much without being trimmed. */
const TRIM_TOLERANCE_SECS = 0.05

/** Of a file that is being prepared or uploaded. */
type BrollProgress = Pick<BrollJob, 'progress'>

/**
 * Null because there is no figure to show before the upload has begun.
 */
const PREPARING: BrollProgress = { progress: null }

const NONE: readonly never[] = []
/**
 * Used when there is no studio. The getters must return the same array each time, since
 * useSyncExternalStore compares snapshots by identity and would render endlessly on fresh ones.
 */
const NO_STORE = { subscribe: () => () => {}, getJobs: () => NONE, getPreparing: () => NONE }

export function useBrollUploads(projectId: string) {
  const { t } = useTranslation('collection_v2')
  const desktopApp = useDesktopApp()
  const store = useClipsStudio()?.brollUploads
  // Taken off the store and called on their own, so these functions must not depend on `this`.
  const { subscribe, getJobs, getPreparing } = store ?? NO_STORE
  const jobs = useSyncExternalStore(subscribe, getJobs)
  const preparing = useSyncExternalStore(subscribe, getPreparing)

  const reportFailure = () => void showToast({ status: 'danger', title: t('broll.upload_failed') })
  const refuseType = () => void showToast({ status: 'danger', title: t('broll.only_pictures') })

  return {
    refuseType,
    progressIn(block: SourceRange): BrollProgress | null {
      const key = brollRowKey(block)
      const isOfBlock = (slot: Pick<BrollSlot, 'projectId' | 'rowKey'>) =>
        slot.projectId === projectId && slot.rowKey === key
      // Preparation is asked first, so a new pick for the row hides the figure of an older job.
      return preparing.some(isOfBlock) ? PREPARING : (jobs.find(isOfBlock) ?? null)
    },
    async add(
      { sentence, span }: Pick<BrollSlot, 'sentence' | 'span'>,
      picked: File,
      replaced: BrollClip | null,
    ): Promise<void> {
      if (!isBrollFileType(picked)) return refuseType()
      if (!store) return reportFailure()
      const arrival = announceArrival(projectId)
      const slot = { projectId, rowKey: brollRowKey(sentence), sentence, span, replaced, arrival }
      store.prepare(slot)
      // If no playable version can be made, the picked file itself is probed; null is left only
      // when probing fails.
      const file = await playableFileOf(picked, desktopApp)
        .catch(() => picked)
        .then(probeBrollFile)
        .catch(() => null)
      if (!file) {
        store.fail(slot)
        return reportFailure()
      }
      if (file.kind === 'image') return store.upload(slot, file, null)
      // For a span from 10 to 14 seconds, a video of 4.04 seconds goes straight up, while one of
      // 4.1 exceeds 4.05 and goes to trimming.
      if (file.durationSecs > span.endSecs - span.startSecs + TRIM_TOLERANCE_SECS) {
        return store.askForTrim(slot, file)
      }
      // The video is used from its start at its own length, whether it is shorter than the span or
      // longer within the tolerance.
      store.upload(slot, file, { contentInSecs: 0, durationSecs: file.durationSecs })
    },
  }
}
