import { ChevronDownIcon } from 'lucide-react'
import { type KeyboardEvent, type ReactNode, useId, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import { type ForeseenResult, placesSaid } from '../../../foundation/api/index.ts'

type Sentence = NonNullable<ForeseenResult['story']>['sentences'][number]

/** What the clip would say otherwise: of a finished one, what it says now */
export const leftOutOf = ({ story }: ForeseenResult): number =>
  story?.sentences.filter(({ isSaid, wasSaid = true }) => !isSaid && wasSaid).length ?? 0

type ClipSentencesProps = {
  clip: ForeseenResult
  isOpenAtFirst?: boolean
  /** Whether it is to be said here what a click does */
  hasHint?: boolean
  /** By its place; nothing where the clip would have nothing left to say */
  onToggle: (place: number) => (() => void) | undefined
  /** What comes into the clip */
  behind?: ReactNode
  /** What else is chosen of the clip, and rarely */
  details?: ReactNode
  /** What else is chosen of it */
  children?: ReactNode
}

/** What is said in a clip, folded away until somebody wants to read it: a click takes a sentence out, or in. */
export function ClipSentences({
  clip,
  isOpenAtFirst = false,
  hasHint = true,
  onToggle,
  behind,
  details,
  children,
}: ClipSentencesProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief.clips' })
  const [isOpen, setOpen] = useState(isOpenAtFirst)
  const textId = useId()
  const ownRef = useRef<HTMLDivElement>(null)
  const leftOut = leftOutOf(clip)
  const toggle = () => {
    flushSync(() => setOpen(!isOpen))
    // Together with what the clip is called
    if (!isOpen) ownRef.current?.parentElement?.scrollIntoView({ block: 'nearest' })
  }
  return (
    <div ref={ownRef} className={cn('-mt-2 px-2', isOpen ? 'pb-2' : 'pb-1')}>
      <div className="flex min-h-7 flex-wrap items-center gap-x-1 @2xl:flex-nowrap">
        <div className="flex min-w-0 items-center gap-1">
          {clip.story && (
            <button
              type="button"
              aria-expanded={isOpen}
              aria-controls={isOpen ? textId : undefined}
              className="focus-ring flex h-7 min-w-0 items-center gap-1 rounded-large px-1.5 text-caption text-on-surface-muted tabular-nums transition-colors hover:text-on-surface"
              onClick={toggle}
            >
              <ChevronDownIcon
                aria-hidden
                className={cn(
                  'size-3.5 shrink-0 transition-transform motion-reduce:transition-none',
                  !isOpen && '-rotate-90',
                )}
              />
              <span className="shrink-0 font-semibold">{t('said.title')}</span>
              {leftOut > 0 && (
                <span className="truncate text-on-surface">
                  · {t('said.left_out', { count: leftOut })}
                </span>
              )}
            </button>
          )}
          {behind}
        </div>
        {/* It keeps its place, however much is said before it. */}
        <div
          className={cn(
            'ml-auto flex justify-end gap-3',
            clip.story && 'min-w-0 basis-full @2xl:min-w-fit @2xl:basis-auto',
          )}
        >
          {children}
        </div>
      </div>
      {isOpen && clip.story && (
        <div id={textId} data-clip-text className="mt-1 rounded-large bg-surface px-3 py-2.5">
          {details}
          <div className={cn(details && 'mt-2.5')}>
            {hasHint && <p className="mb-1 text-caption text-on-surface-muted">{t('said.hint')}</p>}
            <p className="text-body-2 leading-6">
              {clip.story.sentences.map((sentence, place) => (
                <StorySentence
                  key={`${sentence.clip} ${sentence.startMs}`}
                  sentence={sentence}
                  isLast={sentence.isSaid && placesSaid(clip).length === 1}
                  onToggle={onToggle(place)}
                />
              ))}
            </p>
          </div>
        </div>
      )}
    </div>
  )
}

type StorySentenceProps = { sentence: Sentence; isLast: boolean; onToggle?: () => void }

function StorySentence({ sentence: { text, isSaid }, isLast, onToggle }: StorySentenceProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief.clips.said' })
  const press = (event: KeyboardEvent): void => {
    if (event.key !== 'Enter' && event.key !== ' ') return
    event.preventDefault()
    if (!event.repeat) onToggle?.()
  }
  return (
    <>
      {/* A real button would be a box in the text, and no part of its lines. */}
      <span
        role="button"
        tabIndex={0}
        aria-pressed={isSaid}
        aria-disabled={!onToggle}
        title={t(isLast ? 'last' : isSaid ? 'take_out' : 'take_in')}
        className={cn(
          'focus-ring cursor-pointer rounded-[4px] box-decoration-clone transition-colors hover:bg-wash/8 aria-disabled:cursor-not-allowed',
          !isSaid && 'text-on-surface-muted line-through decoration-on-surface-muted/50',
        )}
        onClick={onToggle}
        onKeyDown={press}
      >
        {text}
      </span>{' '}
    </>
  )
}
