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
  const { slot, file, previewUrl } = trim
  const scene = useMemo(() => trimSceneOf(trim), [trim])
  const maxTrimDuration = sentenceSecsOf(slot)
  const seconds = maxTrimDuration.toLocaleString(i18n.language, { maximumFractionDigits: 1 })
  return (
    <StudioClipTrimModal
      scene={scene}
      sourceAspect={file.width / file.height}
      maxTrimDuration={maxTrimDuration}
      maxDurationNote={t('broll.trim_note', { seconds })}
      onSave={(start, length) => {
        store.add(slot, file, { contentInSecs: start, durationSecs: start + length })
        store.endTrim(previewUrl)
      }}
      onClose={() => store.endTrim(previewUrl)}
    />
  )
}

const sentenceSecsOf = ({ span }: BrollTrim['slot']): number => span.endSecs - span.startSecs

const trimSceneOf = ({ slot, file, previewUrl, openedAt }: BrollTrim) =>
  ({
    id: BROLL_TRIM_ID,
    trackId: 'main',
    startTime: 0,
    mediaItemId: BROLL_TRIM_ID,
    mediaUrl: previewUrl,
    mediaType: 'video',
    duration: Math.min(sentenceSecsOf(slot), file.durationSecs),
    mediaDuration: file.durationSecs,
    trimStart: 0,
    transition: 'cut',
    importedAt: openedAt,
  }) as const
