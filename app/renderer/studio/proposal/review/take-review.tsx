/*
 * Two ways to watch a recorded take, both built on TakePreview and driven by the session's parts.
 * TakeReview shows either one part, with buttons to retake or remove it, or the whole take under a
 * title. WholeTakePlayback loops the whole take and offers to finish it. In both, moving between
 * parts goes through parts.showPart, which hands back a new playback index, and closePlayback
 * leads back to the camera.
 */
import { ArrowLeftIcon, RotateCcwIcon, Trash2Icon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Button, IconButton, keepFocusWithin } from '../../../design-system/index.ts'
import type { ProposalRecorder } from '../../capture/index.ts'
import { TakePreview } from './take-preview.tsx'

export function TakeReview({ session }: { session: ProposalRecorder }) {
  const { t } = useTranslation('proposal_studio', { keyPrefix: 'record' })
  const { parts, take } = session
  // Stays empty when nothing is being played back, and also when the index no longer points at a
  // segment, for instance once the last one is gone.
  const part = parts.playback && take.segments[parts.playback.index]
  if (!parts.playback || !part) return null
  const { isWholeTake } = parts.playback
  // Labels count from 1: index 0 of three segments reads as part 1 of 3.
  const numbers = { index: parts.playback.index + 1, total: take.segments.length }
  // The preview's key decides what survives a change of part. Under 'whole' the same preview lives
  // on, with its started and paused state; a single part is keyed by its id, so switching to
  // another begins afresh. The playback object is spread into it and supplies index and
  // isWholeTake.
  return (
    <div className="toasts-within @container flex min-w-0 flex-1 flex-col gap-3 p-4">
      <div className="[container-type:size] grid min-h-0 flex-1 place-items-center">
        <TakePreview
          key={isWholeTake ? 'whole' : part.id}
          {...parts.playback}
          parts={take.segments}
          onIndexChange={parts.showPart}
          isAutoplaying
          className="aspect-9/16 w-[min(100cqw,100cqh*9/16)] rounded-panel"
        />
      </div>
      <div className="flex flex-wrap items-center justify-center gap-2 @xl:grid @xl:grid-cols-[1fr_auto_1fr]">
        <Button
          size="sm"
          variant="tinted"
          intent="basic"
          className="justify-self-start"
          onClick={parts.closePlayback}
        >
          <ArrowLeftIcon />
          {t('parts.back_to_camera')}
        </Button>
        <h2 className="text-center text-body-2 font-semibold @max-xl:order-first @max-xl:w-full">
          {isWholeTake ? t('review.title') : t('parts.part_of', numbers)}
        </h2>
        {!isWholeTake && (
          <div ref={keepFocusWithin} className="flex justify-end gap-2">
            {session.hasScript && (
              <Button
                size="sm"
                variant="tinted"
                disabled={!session.isCameraReady}
                onClick={() => parts.retake(part.id)}
              >
                <RotateCcwIcon />
                {t('parts.retake_part', numbers)}
              </Button>
            )}
            <IconButton
              // The next part's bin is another one, which a double click spares.
              key={part.id}
              size="sm"
              aria-label={t('parts.remove_part', numbers)}
              title={t('parts.remove_part', numbers)}
              onClick={() => parts.remove(part.id)}
            >
              <Trash2Icon />
            </IconButton>
          </div>
        )}
      </div>
    </div>
  )
}

/**
 * Without a playback index it starts from the first segment. It passes isWholeTake itself, so the
 * flag in parts.playback plays no role here.
 */
export function WholeTakePlayback({ session: { parts, take } }: { session: ProposalRecorder }) {
  // The first namespace is the default one; keys from the second need the 'workspace:' prefix, as
  // on the finish button.
  const { t } = useTranslation(['proposal_studio', 'workspace'])
  return (
    <div className="flex size-full flex-col gap-3 pb-[calc(env(safe-area-inset-bottom)+16px)]">
      <TakePreview
        parts={take.segments}
        index={parts.playback?.index ?? 0}
        onIndexChange={parts.showPart}
        isWholeTake
        isAutoplaying
        isLooping
        hasTimeLabel={false}
        className="min-h-0 flex-1"
      />
      <IconButton
        variant="solid"
        intent="overlay"
        shape="pill"
        aria-label={t('record.parts.back_to_camera')}
        className="absolute top-[calc(env(safe-area-inset-top)+8px)] left-2"
        onClick={parts.closePlayback}
      >
        <ArrowLeftIcon />
      </IconButton>
      <Button shape="pill" className="mx-4 shrink-0" onClick={() => void parts.finishTake()}>
        {t('workspace:record_chat.camera.next')}
      </Button>
    </div>
  )
}
