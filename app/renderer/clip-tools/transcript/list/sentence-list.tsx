/*
 * Renders the blocks that pass the filter as a virtualised list and steers its scrolling. One
 * effect centres the first kept sentence until the user touches the list; another brings a
 * requested block into view and counts as a touch itself. Each row gets plain values worked out
 * here, while its events go out through the shared actionsRef.
 */
import { useVirtualizer } from '@tanstack/react-virtual'
import { type RefObject, useCallback, useEffect, useEffectEvent, useMemo, useRef } from 'react'

import type { SourceRange } from '../../kept-time.ts'
import { continuesSentence } from '../sentences/sentence-blocks.ts'
import type { SentenceModel } from '../sentences/sentence-model.ts'
import type { SentenceEditor } from '../use-sentence-editor.ts'
import { isRowVisible, scrollRowIntoView } from './scroll-row-into-view.ts'
import { type RowActions, SentenceRow } from './sentence-row.tsx'

/**
 * Only a first guess, replaced by the measured height once a row is rendered.
 */
const ESTIMATED_ROW_HEIGHT = 72
const OVERSCAN_ROWS = 10

export type WordTarget = { blockId: string; word: SourceRange }

type SentenceListProps = {
  label: string
  editor: SentenceEditor
  model: SentenceModel
  menu: WordTarget | null
  fixing: WordTarget | null
  /** The list goes to the first kept sentence until the user touches it under this key. */
  scrollKey: string
  /** Each new object brings its block into view. */
  reveal: { blockId: string } | null
  actionsRef: RefObject<RowActions>
}

export function SentenceList({
  label,
  editor,
  model,
  menu,
  fixing,
  scrollKey,
  reveal,
  actionsRef,
}: SentenceListProps) {
  const { shown, brolls, rows } = editor
  const scroller = useRef<HTMLDivElement>(null)
  // Positions count through all blocks of rows, not just the shown ones, so a row keeps its number
  // under a filter: the fifth block stays number 5 even if it is listed second. Each shown block
  // must be among them.
  const positions = useMemo(
    () => new Map(rows.blocks.map(({ id }, index) => [id, index])),
    [rows.blocks],
  )
  // oxlint-disable-next-line react/incompatible-library -- its rows are read anew on every render
  const virtualizer = useVirtualizer({
    count: shown.length,
    getScrollElement: () => scroller.current,
    getItemKey: useCallback((index: number) => shown[index]!.id, [shown]),
    estimateSize: () => ESTIMATED_ROW_HEIGHT,
    overscan: OVERSCAN_ROWS,
    useFlushSync: false,
  })

  // The scrollKey under which the list was last touched. A ref is enough, as a touch changes
  // nothing that is drawn.
  const touchedKey = useRef<string>(null)
  const markTouched = () => void (touchedKey.current = scrollKey)
  const firstKeptIndex = shown.findIndex(({ id }) => id === editor.firstKeptId)
  // Until the scroller has been measured, a centred offset cannot be worked out; this turning true
  // runs the effect again.
  const hasHeight = (virtualizer.scrollRect?.height ?? 0) > 0
  useEffect(() => {
    // The index is -1 when there is no first kept sentence or the filter hides it.
    if (touchedKey.current === scrollKey || firstKeptIndex < 0 || !hasHeight) return
    // Forgets a touch made under another key. After a touch under A and a change to B, going back
    // to A scrolls again.
    touchedKey.current = null
    // The returned cancel serves as cleanup, so tries for an old index stop before those for a new
    // one begin.
    return scrollRowIntoView(virtualizer, scroller.current!, firstKeptIndex)
  }, [virtualizer, scrollKey, firstKeptIndex, shown.length, hasHeight])

  // An effect event reads the newest blocks and scrollKey without making them dependencies, so
  // filtering or cutting does not repeat an old reveal.
  const revealBlock = useEffectEvent((blockId: string) => {
    // Comes before the checks, so even a block that is hidden or already visible stops the
    // automatic scroll.
    markTouched()
    const index = shown.findIndex(({ id }) => id === blockId)
    if (index < 0 || isRowVisible(scroller.current!, index)) return undefined
    return scrollRowIntoView(virtualizer, scroller.current!, index)
  })
  useEffect(() => (reveal ? revealBlock(reveal.blockId) : undefined), [reveal])

  // Only these rows exist in the page. The list has the height of all rows, and its top padding is
  // the first item's start: if that is 720, the rows begin 720 pixels down.
  const items = virtualizer.getVirtualItems()
  return (
    <div
      ref={scroller}
      className="scrollbar-thin min-h-0 flex-1 overflow-y-auto overscroll-contain pl-2 [overflow-anchor:none] [scrollbar-gutter:stable]"
      onWheel={markTouched}
      onTouchMove={markTouched}
      onPointerDown={markTouched}
      onKeyDown={markTouched}
    >
      <ol
        aria-label={label}
        style={{ height: virtualizer.getTotalSize(), paddingTop: items[0]?.start }}
      >
        {items.map(({ index }) => {
          const block = shown[index]!
          const position = positions.get(block.id)!
          const broll = brolls.brollIn(block)
          // Null in all rows but one, so opening the field leaves the other memoised rows as they
          // are.
          const fixedWord = fixing?.blockId === block.id ? fixing.word : null
          return (
            <SentenceRow
              key={block.id}
              listIndex={index}
              measureRef={virtualizer.measureElement}
              block={block}
              number={position + 1}
              cutState={editor.stateOf(block)}
              scenes={model.scenes}
              timecode={model.timecodeOf(block.start)}
              isSplit={continuesSentence(block, rows.blocks[position - 1])}
              isPlaying={block.id === editor.playingId}
              isFocused={block.id === editor.focusedId}
              isLocked={editor.isLocked(block)}
              menuStart={menu?.blockId === block.id ? menu.word.start : null}
              fixingStart={fixedWord?.start ?? null}
              fixingText={(fixedWord && model.fixableTextOf(fixedWord)) ?? ''}
              canAddBroll={brolls.spanOf(block) !== null}
              hasBroll={broll !== null}
              isUploadingBroll={brolls.progressIn(block) !== null}
              brollPicture={brolls.pictureOf(broll)}
              actionsRef={actionsRef}
            />
          )
        })}
      </ol>
    </div>
  )
}
