/*
 * Offers a small menu at a chosen word for splitting or joining blocks and fixing the text.
 * WordActions decides what applies from the word's place in its block; WordMenu draws it in
 * document.body, outside the scrolling list, and so has to follow the word by itself. Choosing an
 * action runs it and then closes the menu; Escape or a press elsewhere only closes it.
 */
import { ArrowDownToLineIcon, ArrowUpToLineIcon, PencilIcon, ScissorsIcon } from 'lucide-react'
import { useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { createPortal } from 'react-dom'
import { useTranslation } from 'react-i18next'

import { Button } from '../../../design-system/index.ts'
import type { SourceRange } from '../../kept-time.ts'
import type { SentenceBlock } from '../sentences/sentence-blocks.ts'
import type { SentenceSplits } from '../sentences/use-sentence-splits.ts'
import { sentenceWordElementId } from './sentence-row.tsx'
import { focusWordIfLost, stepAside, WORD_UNDER_KEYS } from './word-focus.ts'

const WINDOW_MARGIN = 8
const WORD_GAP = 6

/**
 * The keys also name the label texts under `sentences.`, so a new action needs both an icon and a
 * translation.
 */
const ICONS = {
  split_here: ScissorsIcon,
  join_up: ArrowUpToLineIcon,
  join_down: ArrowDownToLineIcon,
  fix_word: PencilIcon,
}

type WordAction = { id: keyof typeof ICONS; run: () => void }

type WordActionsProps = {
  block: SentenceBlock
  word: SourceRange
  rows: SentenceSplits
  canFix: boolean
  canRegroup: boolean
  onFix: () => void
  onClose: () => void
}

export function WordActions({
  block,
  word,
  rows,
  canFix,
  canRegroup,
  onFix,
  onClose,
}: WordActionsProps) {
  const isFirst = word.start === block.start
  // The block must have at least one piece. In a block of one word the word is both first and
  // last, so both joins can be offered.
  const isLast = word.start === block.pieces.at(-1)!.start
  // The first word offers no split, because the block already begins there.
  const offered: (WordAction | false)[] = [
    canRegroup && !isFirst && { id: 'split_here', run: () => rows.splitAt(word.start) },
    canRegroup &&
      isFirst &&
      rows.canJoinUp(block) && { id: 'join_up', run: () => rows.joinUp(block) },
    canRegroup &&
      isLast &&
      rows.canJoinDown(block) && { id: 'join_down', run: () => rows.joinDown(block) },
    canFix && { id: 'fix_word', run: onFix },
  ]
  const actions = offered.filter((action) => action !== false)
  // WordMenu focuses its first button without asking whether there is one, so it must not be drawn
  // empty.
  if (actions.length === 0) return null
  return <WordMenu wordId={sentenceWordElementId(word)} actions={actions} onClose={onClose} />
}

function WordMenu({
  wordId,
  actions,
  onClose,
}: {
  wordId: string
  actions: WordAction[]
  onClose: () => void
}) {
  const { t } = useTranslation('collection_v2')
  const menu = useRef<HTMLDivElement>(null)
  // Calls the newest onClose, so the window listeners need not be set up again when the parent
  // passes another function.
  const close = useEffectEvent(onClose)

  // Without a dependency list this runs after every render and before painting, since new actions
  // can change the menu's size.
  useLayoutEffect(() => placeAtWord(menu.current!, wordId))
  useEffect(() => {
    // The menu takes the focus only from an element that WORD_UNDER_KEYS matches, and only then is
    // there a focus to give back on closing.
    if (!document.activeElement?.matches(WORD_UNDER_KEYS)) return
    menu.current!.querySelector('button')!.focus()
    return () => focusWordIfLost(wordId)
  }, [wordId])
  useEffect(() => {
    const element = menu.current!
    const listening = new AbortController()
    // Scroll events of the list do not bubble, so the window sees them only while capturing. The
    // signal takes off all the listeners at once.
    const options = { capture: true, signal: listening.signal }
    const follow = () => placeAtWord(element, wordId)
    function closeOnEscape(event: KeyboardEvent): void {
      if (event.key !== 'Escape') return
      // The sheet around the list would close as well.
      event.stopPropagation()
      close()
    }
    window.addEventListener('scroll', follow, options)
    window.addEventListener('resize', follow, options)
    window.addEventListener('keydown', closeOnEscape, options)
    // A press inside must not close the menu, or the button would be gone before its click.
    window.addEventListener(
      'pointerdown',
      ({ target }) => element.contains(target as Node) || close(),
      options,
    )
    return () => listening.abort()
  }, [wordId])

  return createPortal(
    <div
      ref={menu}
      role="menu"
      onKeyDown={stepAside}
      className="fixed top-0 left-0 z-popover flex w-max max-w-[calc(100vw-16px)] flex-wrap rounded-field border border-outline bg-surface-variant-2 p-1 text-on-surface shadow-medium"
    >
      {actions.map(({ id, run }) => {
        const ActionIcon = ICONS[id]
        return (
          <Button
            key={id}
            role="menuitem"
            size="sm"
            variant="ghost"
            intent="basic"
            className="h-8 rounded-medium px-2.5 font-medium text-on-surface"
            onClick={() => {
              run()
              onClose()
            }}
          >
            <ActionIcon aria-hidden />
            {t(`sentences.${id}`)}
          </Button>
        )
      })}
    </div>,
    document.body,
  )
}

function placeAtWord(menu: HTMLElement, wordId: string): void {
  const word = document.getElementById(wordId)
  const box = word?.getBoundingClientRect()
  // Relies on the markup of SentenceList, where the parent of the `ol` is the scrolling box.
  const view = word?.closest('ol')?.parentElement?.getBoundingClientRect()
  const isInView = box && view && box.bottom > view.top && box.top < view.bottom
  // The word may be scrolled out of view or its row no longer rendered. Hiding the menu instead of
  // closing it lets it return with the word.
  menu.style.visibility = isInView ? '' : 'hidden'
  if (!isInView) return
  const { offsetWidth: width, offsetHeight: height } = menu
  const centred = box.left + (box.width - width) / 2
  // Keeps the centred menu inside the window. With a window of 400 and a menu of 120, a word at
  // 370 that is 20 wide gives 320, which is held to 272; one at 10 that is 40 wide gives -30,
  // which becomes 8. If the menu does not fit, the left margin wins.
  const left = Math.max(WINDOW_MARGIN, Math.min(centred, window.innerWidth - width - WINDOW_MARGIN))
  const above = box.top - WORD_GAP - height
  menu.style.left = `${left}px`
  // Above the word if there is room, else below. For a word whose top is at 50 and a menu 40 high,
  // above is 4, less than the margin of 8, so the menu goes 6 below the word.
  menu.style.top = `${above < WINDOW_MARGIN ? box.bottom + WORD_GAP : above}px`
}
