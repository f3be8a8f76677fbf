import { useEffect, useMemo, useState, useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import type { BrollClip } from '../../../editor/media/b-roll-clips.ts'
import { useDesktopApp } from '../../../foundation/desktop-app/index.ts'
import {
  type BrollFile,
  type BrollJob,
  type BrollVideoFile,
  isBrollFileType,
  playableFileOf,
  probeBrollFile,
} from '../../b-roll-jobs/index.ts'
import type { ClipSpan, SourceRange } from '../../kept-time.ts'
import { useClipsStudio } from '../../studio/index.ts'
import { brollRowKey } from './placed-b-rolls.ts'

/** A video may outlast its sentence by this much without being trimmed. */
const TRIM_TOLERANCE_SECS = 0.05

const BROLL_TRIM_ID = 'broll-trim'

type BrollSlot = { sentence: SourceRange; span: ClipSpan }

type PickedFile<Probed> = { slot: BrollSlot; file: Probed; replaced: BrollClip | null }

type BrollTrimRequest = PickedFile<BrollVideoFile> & { previewUrl: string; openedAt: number }

/** Of a file that is being prepared or uploaded. */
type BrollProgress = Pick<BrollJob, 'progress'>

const PREPARING: BrollProgress = { progress: null }

const NO_JOBS: readonly BrollJob[] = []
const NO_STORE = { subscribe: () => () => {}, getJobs: () => NO_JOBS }

export function useBrollUploads(projectId: string) {
  const { t, i18n } = useTranslation('collection_v2')
  const desktopApp = useDesktopApp()
  const store = useClipsStudio()?.brollUploads
  const { subscribe, getJobs } = store ?? NO_STORE
  const jobs = useSyncExternalStore(subscribe, getJobs)
  const [trim, setTrim] = useState<BrollTrimRequest | null>(null)
  const [preparing, setPreparing] = useState<readonly BrollSlot[]>([])
  useEffect(() => (trim ? () => URL.revokeObjectURL(trim.previewUrl) : undefined), [trim])

  const reportFailure = () => void showToast({ status: 'danger', title: t('broll.upload_failed') })
  const refuseType = () => void showToast({ status: 'danger', title: t('broll.only_pictures') })

  function addJob(
    { slot: { sentence }, file, replaced }: PickedFile<BrollFile>,
    video: BrollJob['video'],
  ): void {
    if (!store) return reportFailure()
    store.add({ projectId, rowKey: brollRowKey(sentence), sentence, file, video, replaced })
  }

  const trimmed = useMemo(() => trim && trimSceneOf(trim), [trim])
  const trimDialog = trim &&
    trimmed && {
      ...trimmed,
      maxDurationNote: t('broll.trim_note', {
        seconds: trimmed.maxTrimDuration.toLocaleString(i18n.language, {
          maximumFractionDigits: 1,
        }),
      }),
      onSave(start: number, length: number): void {
        addJob(trim, { contentInSecs: start, durationSecs: start + length })
        setTrim(null)
      },
      onClose: () => setTrim(null),
    }

  return {
    /** While a video that outlasts its sentence waits for its part to be picked. */
    trimDialog,
    refuseType,
    progressIn(block: SourceRange): BrollProgress | null {
      const key = brollRowKey(block)
      if (preparing.some(({ sentence }) => brollRowKey(sentence) === key)) return PREPARING
      return jobs.find((job) => job.projectId === projectId && job.rowKey === key) ?? null
    },
    async add(slot: BrollSlot, picked: File, replaced: BrollClip | null): Promise<void> {
      if (!isBrollFileType(picked)) return refuseType()
      setPreparing((all) => [...all, slot])
      const file = await playableFileOf(picked, desktopApp)
        .catch(() => picked)
        .then(probeBrollFile)
        .catch(() => null)
      setPreparing((all) => all.filter((other) => other !== slot))
      if (!file) return reportFailure()
      if (file.kind === 'image') return addJob({ slot, file, replaced }, null)
      if (file.durationSecs <= slot.span.endSecs - slot.span.startSecs + TRIM_TOLERANCE_SECS) {
        return addJob(
          { slot, file, replaced },
          { contentInSecs: 0, durationSecs: file.durationSecs },
        )
      }
      setTrim({
        slot,
        file,
        replaced,
        previewUrl: URL.createObjectURL(file.file),
        openedAt: Date.now(),
      })
    },
  }
}

function trimSceneOf({ slot: { span }, file, previewUrl, openedAt }: BrollTrimRequest) {
  const sentenceSecs = span.endSecs - span.startSecs
  const scene = {
    id: BROLL_TRIM_ID,
    trackId: 'main',
    startTime: 0,
    mediaItemId: BROLL_TRIM_ID,
    mediaUrl: previewUrl,
    mediaType: 'video',
    duration: Math.min(sentenceSecs, file.durationSecs),
    mediaDuration: file.durationSecs,
    trimStart: 0,
    transition: 'cut',
    importedAt: openedAt,
  } as const
  return { scene, maxTrimDuration: sentenceSecs, sourceAspect: file.width / file.height }
}
