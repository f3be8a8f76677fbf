import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import { useProjectQuery } from '../../../features/clip-documents/index.ts'
import { useEditClipDocument } from '../../document/index.ts'
import { useNewMomentFraming } from '../../framing/new-moments/index.ts'
import { type KeptRange, mainTranscript, rebuildWithRange } from '../../hook/index.ts'
import { type ClipsStudio, MAX_CLIP_SECS, type SourceRangePick } from '../clips-studio-context.ts'
import { sourceVideoClip } from '../source/collection-source.ts'
import { wordsAroundOwn } from '../source/transcript-words.ts'
import { useCreateClip } from '../source/use-create-clip.ts'

type SourceVideos = Pick<ClipsStudio, 'film' | 'source' | 'sourceWords'>

type SourceEditorRequest =
  | { kind: 'new'; range: null }
  | { kind: 'clip' | 'video'; projectId: string; range: KeptRange }
  | ({ kind: 'pick' } & SourceRangePick)

/** The film stays, whatever is found out about the selected clip while a range is being picked. */
type OpenRequest = SourceEditorRequest & Pick<SourceVideos, 'film'>

function limitsOf(request: SourceEditorRequest, clipTooLong: string) {
  if (request.kind === 'pick') {
    const { maxSecs: maxTrimDuration, maxDurationNote, requireChanges = false } = request
    return { maxTrimDuration, maxDurationNote, requireChanges }
  }
  if (request.kind === 'video') return { requireChanges: true }
  return {
    maxTrimDuration: MAX_CLIP_SECS,
    maxDurationNote: clipTooLong,
    requireChanges: request.kind === 'clip',
  }
}

/** The dialog over the whole source, in which a clip is made or trimmed, or a range is picked. */
export function useSourceEditor(collectionId: string, { film, source, sourceWords }: SourceVideos) {
  const { t } = useTranslation(['collection_v2', 'results'])
  const [request, setRequest] = useState<OpenRequest | null>(null)
  const creation = useCreateClip(collectionId)
  const trimming = useEditClipDocument()
  const trimmedId = request && 'projectId' in request ? request.projectId : ''
  const { data: trimmed } = useProjectQuery(trimmedId, { enabled: trimmedId !== '' })
  const frameNewMoments = useNewMomentFraming(trimmed, source)

  function create(mediaId: string, { startTime, endTime }: KeptRange): void {
    const [startMs, endMs] = [Math.round(startTime * 1000), Math.round(endTime * 1000)]
    creation.mutateAsync({ mediaId, startMs, endMs }).catch(() =>
      showToast({
        status: 'danger',
        title: t('results:highlights_add_moment_error_title'),
        description: t('results:highlights_add_moment_error_description'),
      }),
    )
  }

  function trim(projectId: string, range: KeptRange): void {
    trimming
      .mutateAsync({
        projectId,
        collectionId,
        edit(document) {
          const words = wordsAroundOwn(sourceWords, mainTranscript(document))
          return frameNewMoments(document, rebuildWithRange(document, range, words))
        },
      })
      .catch(() => showToast({ status: 'danger', title: t('clips_studio.save_failed') }))
  }

  function save(startTime: number, duration: number): void {
    const range = { startTime, endTime: startTime + duration }
    setRequest(null)
    if (!request || !video) return
    if (request.kind === 'new') create(video.mediaId, range)
    else if (request.kind === 'pick') request.onPick(range)
    else trim(request.projectId, range)
  }

  const openers = useMemo(() => {
    const open = (asked: SourceEditorRequest) => setRequest({ ...asked, film })
    return {
      openCreate: () => open({ kind: 'new', range: null }),
      openTrim: (projectId: string, range: KeptRange) => open({ kind: 'clip', projectId, range }),
      openVideoTrim: (projectId: string, range: KeptRange) =>
        open({ kind: 'video', projectId, range }),
      pickSourceRange: (pick: SourceRangePick) => open({ kind: 'pick', ...pick }),
    }
  }, [film])

  const canCreate = useMemo(() => sourceVideoClip(film, null) !== null, [film])
  const isOfClip =
    request && ('projectId' in request || ('isOfClip' in request && request.isOfClip))
  const opened = request?.film ?? null
  // Its addresses are renewed before they expire.
  const video = isOfClip ? source : opened?.mediaId === film?.mediaId ? film : opened
  const scene = useMemo(() => sourceVideoClip(video, request?.range ?? null), [video, request])
  const dialog = request &&
    scene && {
      ...limitsOf(request, t('trim.too_long', { minutes: MAX_CLIP_SECS / 60 })),
      scene,
      sourceAspect: scene.width && scene.height ? scene.width / scene.height : undefined,
      onSave: save,
      onClose: () => setRequest(null),
    }
  const isSaving = creation.isPending || trimming.isPending
  return { openers, dialog, canCreate, isSaving }
}
