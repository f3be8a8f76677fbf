import { useMemo, useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'

import { StudioClipTrimModal } from '../../studio/trim/index.ts'
import type { BrollTrim, BrollUploadStore } from './b-roll-upload-store.ts'

const BROLL_TRIM_ID = 'broll-trim'

/** Videos that outlast their sentences are asked about one after the other, whichever tool is open. */
export function BrollTrimDialog({ store }: { store: BrollUploadStore }) {
  const [trim] = useSyncExternalStore(store.subscribe, store.getTrims)
  return trim && <TrimDialog key={trim.previewUrl} trim={trim} store={store} />
}

function TrimDialog({ trim, store }: { trim: BrollTrim; store: BrollUploadStore }) {
  const { t, i18n } = useTranslation('collection_v2')
  const { file } = trim
  const scene = useMemo(() => trimSceneOf(trim), [trim])
  const maxTrimDuration = sentenceSecsOf(trim)
  const seconds = maxTrimDuration.toLocaleString(i18n.language, { maximumFractionDigits: 1 })
  return (
    <StudioClipTrimModal
      scene={scene}
      sourceAspect={file.width / file.height}
      maxTrimDuration={maxTrimDuration}
      maxDurationNote={t('broll.trim_note', { seconds })}
      onSave={(start, length) => {
        store.upload(trim, file, { contentInSecs: start, durationSecs: start + length })
      }}
      onClose={() => store.getTrims().includes(trim) && store.end(trim)}
    />
  )
}

const sentenceSecsOf = ({ span }: BrollTrim): number => span.endSecs - span.startSecs

const trimSceneOf = (trim: BrollTrim) =>
  ({
    id: BROLL_TRIM_ID,
    trackId: 'main',
    startTime: 0,
    mediaItemId: BROLL_TRIM_ID,
    mediaUrl: trim.previewUrl,
    mediaType: 'video',
    duration: Math.min(sentenceSecsOf(trim), trim.file.durationSecs),
    mediaDuration: trim.file.durationSecs,
    trimStart: 0,
    transition: 'cut',
    importedAt: trim.openedAt,
  }) as const
