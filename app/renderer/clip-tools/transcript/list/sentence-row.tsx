/*
 * Draws one block of the transcript: a box to keep or cut it, then a pause's length or the
 * sentence's words, with a place for a B-roll. Handlers look up actionsRef.current when an event
 * happens, so a memoised row still calls the newest functions. A click on the row focuses the
 * block alone and a click on a word focuses both; controls inside stop their clicks so that the
 * row does not answer too.
 */
import { Fragment, memo, type RefObject } from 'react'
import { useTranslation } from 'react-i18next'

import { Checkbox, cn, Spinner } from '../../../design-system/index.ts'
import type { KeptRange } from '../../hook/index.ts'
import { isPieceKept, type SourceRange } from '../../kept-time.ts'
import { BrollThumbnail } from '../b-roll/b-roll-thumbnail.tsx'
import type { BrollPicture } from '../b-roll/use-b-roll-pictures.ts'
import {
  isPauseBlock,
  type KeptState,
  type SentenceBlock,
  wordsOfBlock,
} from '../sentences/sentence-blocks.ts'
import { FixField } from './fix-field.tsx'
import { stepAside } from './word-focus.ts'

export type RowActions = {
  /**
   * A null word means the block as a whole.
   */
  focus: (block: SentenceBlock, word: SourceRange | null) => void
  toggle: (block: SentenceBlock) => void
  openBroll: (block: SentenceBlock) => void
  /**
   * Null leaves the word as it was. Neither block nor word is passed, so the receiver must know
   * which one is being fixed.
   */
  fixWord: (text: string | null) => void
}

type SentenceRowProps = {
  /**
   * Place among the shown rows. It becomes data-index, by which measuring, isRowVisible and the
   * arrow keys find the row.
   */
  listIndex: number
  measureRef: (element: HTMLElement | null) => void
  block: SentenceBlock
  /**
   * Place among all blocks, counted from 1, for the label of the B-roll button.
   */
  number: number
  cutState: KeptState
  scenes: readonly KeptRange[]
  timecode: string
  isSplit: boolean
  isPlaying: boolean
  isFocused: boolean
  isLocked: boolean
  /**
   * A word is told by its start time within the block; null when its menu is not open in this row.
   */
  menuStart: number | null
  fixingStart: number | null
  /**
   * Empty when no word of this row is being fixed.
   */
  fixingText: string
  canAddBroll: boolean
  hasBroll: boolean
  isUploadingBroll: boolean
  brollPicture: BrollPicture | null
  /** One holder for all rows, so that new functions do not draw them again. */
  actionsRef: RefObject<RowActions>
}

const CROSSED_OUT = 'text-on-surface-muted line-through decoration-on-surface-muted/50'

/**
 * Built from the start time alone, so no two rendered words may share one. The word menu and the
 * fix field find their word by this id.
 */
export const sentenceWordElementId = ({ start }: SourceRange) => `sentence-word-${start}`

/**
 * The memo compares props shallowly, so block, scenes and brollPicture must keep their identity
 * while unchanged, or every row is drawn again.
 */
export const SentenceRow = memo(function SentenceRow(props: SentenceRowProps) {
  const { listIndex, measureRef, block, cutState, isSplit, isPlaying, isFocused, actionsRef } =
    props
  const { t } = useTranslation('collection_v2')
  const isPause = isPauseBlock(block)
  // Ties the box to its sentence for screen readers, since its own label only says include or
  // exclude.
  const textId = `sentence-${block.id}`
  return (
    <li
      ref={measureRef}
      data-index={listIndex}
      aria-current={isPlaying || undefined}
      className={cn(
        'border-t border-dashed',
        isSplit ? 'border-outline-field/50' : 'border-transparent',
      )}
      onClick={() => actionsRef.current.focus(block, null)}
    >
      <div
        className={cn(
          'group/row relative flex cursor-pointer items-start gap-2.5 rounded-large py-2 pr-2 pl-2.5 transition-colors',
          isFocused ? 'bg-main/8 dark:bg-main/14' : 'hover:bg-wash/4',
        )}
      >
        {isPlaying && <span className="absolute inset-y-2.5 left-0 w-[3px] rounded-full bg-main" />}
        <span className="-m-2 p-2 pt-[11px]" onClick={(event) => event.stopPropagation()}>
          <Checkbox
            checked={cutState === 'mixed' ? 'indeterminate' : cutState === 'kept'}
            disabled={props.isLocked}
            aria-label={t(cutState === 'cut' ? 'sentences.include' : 'sentences.exclude')}
            aria-describedby={textId}
            onCheckedChange={() => actionsRef.current.toggle(block)}
            // Space plays the clip in this list, so the box takes Enter, as the legend says.
            onKeyDown={({ key, repeat }) => {
              // A held key repeats and would flip the block back and forth. The lock is asked here
              // because this path does not go through onCheckedChange.
              if (key === 'Enter' && !repeat && !props.isLocked) actionsRef.current.toggle(block)
            }}
          />
        </span>
        <span className="min-w-9 shrink-0 text-caption leading-6 text-on-surface-muted tabular-nums max-lg:hidden">
          {!isPause && props.timecode}
        </span>
        <p id={textId} className="min-w-0 flex-1 text-body-2 leading-6 wrap-break-word">
          {isPause ? <PauseText {...props} /> : <Words {...props} />}
        </p>
        {!isPause && props.canAddBroll && <BrollSlot {...props} />}
      </div>
    </li>
  )
})

function PauseText({ block, cutState }: SentenceRowProps) {
  const { t, i18n } = useTranslation('collection_v2')
  // One decimal in the reader's language: a pause from 12.1 to 12.94 seconds reads 0.8 in English.
  const seconds = (block.end - block.start).toLocaleString(i18n.language, {
    minimumFractionDigits: 1,
    maximumFractionDigits: 1,
  })
  return (
    <span
      className={cn('text-caption text-on-surface-muted italic', cutState === 'cut' && CROSSED_OUT)}
    >
      {t('sentences.pause_row', { seconds })}
    </span>
  )
}

function Words({
  block,
  cutState,
  scenes,
  menuStart,
  fixingStart,
  fixingText,
  actionsRef,
}: SentenceRowProps) {
  // In a mixed block each word is crossed out by itself if the scenes do not keep it. A block cut
  // as a whole is crossed out once, on the span around all words, so the line runs through the
  // spaces too.
  const words = wordsOfBlock(block).map((word, index) => (
    <Fragment key={index}>
      {index > 0 && ' '}
      {word.start === fixingStart ? (
        <FixField
          wordId={sentenceWordElementId(word)}
          text={fixingText}
          onDone={(text) => actionsRef.current.fixWord(text)}
        />
      ) : (
        <span
          id={sentenceWordElementId(word)}
          role="button"
          // One stop for each sentence; the arrows lead on from there.
          tabIndex={index === 0 ? 0 : -1}
          data-start={word.start}
          data-end={word.end}
          className={cn(
            'focus-ring -mx-0.5 rounded-[4px] p-0.5 hover:bg-main/15',
            word.start === menuStart && 'bg-main/20',
            cutState === 'mixed' && !isPieceKept(scenes, word) && CROSSED_OUT,
          )}
          onClick={(event) => {
            // Otherwise the row's click would follow and focus the block again with a null word.
            event.stopPropagation()
            actionsRef.current.focus(block, { start: word.start, end: word.end })
          }}
          onKeyDown={(event) => {
            if (event.key !== 'Enter') return stepAside(event)
            // Its press would go on to the menu that opens.
            event.preventDefault()
            // Goes through the click handler, so Enter and the pointer take the same path.
            event.currentTarget.click()
          }}
        >
          {word.text}
        </span>
      )}
    </Fragment>
  ))
  return <span className={cn(cutState === 'cut' && CROSSED_OUT)}>{words}</span>
}

function BrollSlot({
  block,
  number,
  isFocused,
  hasBroll,
  isUploadingBroll,
  brollPicture,
  actionsRef,
}: SentenceRowProps) {
  const { t } = useTranslation('collection_v2')
  // An upload takes precedence over an existing B-roll: while one is being replaced, the spinner
  // shows and the button is disabled. An empty slot on a small screen appears only in the focused
  // row.
  const isEmpty = !hasBroll && !isUploadingBroll
  return (
    <button
      type="button"
      disabled={isUploadingBroll}
      aria-label={t(hasBroll ? 'broll.change_label' : 'broll.add_label', { number })}
      className={cn(
        'focus-ring flex min-w-12 shrink-0 items-center justify-center gap-1.5 overflow-hidden rounded-medium text-small font-medium whitespace-nowrap text-on-surface-muted transition-colors',
        isEmpty &&
          'h-6 border border-dashed border-outline px-1.5 group-hover/row:border-outline-field hover:border-main hover:text-main',
        isEmpty && !isFocused && 'max-lg:hidden',
      )}
      onClick={(event) => {
        // Opening the B-roll must not also focus the row through its click handler.
        event.stopPropagation()
        actionsRef.current.openBroll(block)
      }}
    >
      {isUploadingBroll && (
        <span className="flex h-6 items-center gap-1.5">
          <Spinner size="xs" />
          {t('broll.uploading')}
        </span>
      )}
      {hasBroll && !isUploadingBroll && (
        <BrollThumbnail picture={brollPicture} className="h-10 w-16 object-cover" />
      )}
      {isEmpty && t('broll.add_slot')}
    </button>
  )
}
