/*
 * Shows the words of the take over the picture and keeps the due word in view. The due index is a
 * live value: an effect listens to it and scrolls the element directly, without a render of the
 * words. The caption above reads the same index through `useLive` to name the current beat.
 */
import { Fragment, useEffect, useMemo, useRef } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import { useLive } from '../../../foundation/live-value/index.ts'
import { pointsOf, type ProposalRecorder } from '../../capture/index.ts'

export const PROMPTER_SIZES = ['small', 'medium', 'large'] as const

export type PrompterSize = (typeof PROMPTER_SIZES)[number]

// In shares of the frame's width, so that a line holds as many words in a low window as in a tall one.
const TEXT_SIZES = { small: 'text-[4.6cqw]', medium: 'text-[5.5cqw]', large: 'text-[6.8cqw]' }

type TeleprompterOverlayProps = { session: ProposalRecorder; size: PrompterSize }

export function TeleprompterOverlay({ session, size }: TeleprompterOverlayProps) {
  const { words, wordIndex } = session.take
  const viewport = useRef<HTMLDivElement>(null)

  useEffect(() => {
    const element = viewport.current!
    let shownTop: number | undefined
    const showDueWord = () => {
      // Counts on exactly one span per word; another span in the text would shift the index.
      const word = element.querySelectorAll('span')[wordIndex.get()]
      // Scrolls to one line above the word, so the due line is the middle of the three that fit (3
      // × 1.3em = 3.9em). A word at 120 with height 40 gives 80.
      const top = word && Math.max(0, word.offsetTop - word.offsetHeight)
      // Words on one line share a top, so scrolling happens only when the line changes.
      if (top === shownTop) return
      element.scrollTo({ top, behavior: shownTop === undefined ? 'instant' : 'smooth' })
      shownTop = top
    }
    // Another size, frame or script breaks the lines anew.
    const resizes = new ResizeObserver(showDueWord)
    // Watches the paragraph, since the viewport's own height does not follow its content.
    // Observing also reports once at the start, which places the text.
    resizes.observe(element.firstElementChild!)
    const unsubscribe = wordIndex.subscribe(showDueWord)
    return () => {
      resizes.disconnect()
      unsubscribe()
    }
  }, [wordIndex])

  // Reused while `words` stays the same array, so other renders do not rebuild each word.
  const text = useMemo(
    () =>
      words.map(({ text, beatIndex }, index) => (
        <Fragment key={index}>
          {index > 0 && beatIndex !== words[index - 1]!.beatIndex && <br />}
          <span className="inline-block max-w-full">{text}</span>{' '}
        </Fragment>
      )),
    [words],
  )

  return (
    <div className="pointer-events-none absolute inset-x-0 top-0 bg-linear-to-b from-black/80 via-black/60 via-65% to-transparent px-4 pt-3 pb-7">
      <BeatCaption session={session} />
      <div
        ref={viewport}
        className={cn(
          'relative h-[3.9em] overflow-hidden mask-[linear-gradient(transparent,black_38%)] text-center font-semibold',
          TEXT_SIZES[size],
          'leading-[1.3]',
        )}
      >
        <p className="py-[1.3em] wrap-break-word">{text}</p>
      </div>
    </div>
  )
}

function BeatCaption({ session: { script, take, hasReadAll } }: { session: ProposalRecorder }) {
  const { t } = useTranslation('proposal_studio')
  // An index without a word falls back on the first beat.
  const beat = script.beats[take.words[useLive(take.wordIndex)]?.beatIndex ?? 0]

  // Reading to the end outranks the beat. Points are numbered among themselves: if a beat of
  // another kind comes first and two points follow, the second beat is point 1 of 2. A lone point
  // shows the name of its kind.
  function captionOf(): string | undefined {
    if (hasReadAll) return t('record.end_label')
    if (!beat || script.beats.length < 2) return undefined
    const points = pointsOf(script)
    if (beat.kind !== 'point' || points.length < 2) return t(`beat_kinds.${beat.kind}`)
    return t('beat_point', { index: points.indexOf(beat) + 1, total: points.length })
  }

  return (
    <p className="ml-auto h-6 w-3/5 truncate text-right text-small leading-6 font-semibold tracking-wider text-white/70 uppercase">
      {captionOf()}
    </p>
  )
}
