/*
 * Draws the search results as a listbox in groups and reports highlights and choices to the
 * parent, which owns the index. Entries are numbered straight through all groups, and that number
 * makes the option's id, decides whether it is highlighted and lets the scrolling effect find it.
 * Pointer events pass through a filter first, so that scrolling by keyboard does not hand the
 * highlight to a pointer at rest. Without results the list is hidden and a status line says so.
 */
import { CheckIcon } from 'lucide-react'
import { type PointerEvent, useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, cn } from '../../design-system/index.ts'
import { ResultIcon } from './result-icon.tsx'
import type { SearchGroup, SearchResult } from './search-groups.ts'

const GROUP_HEADINGS = {
  projects: 'recent_projects',
  folders: 'folders',
  navigate: 'navigate',
  theme: 'theme',
} as const

type ResultListProps = {
  id: string
  groups: readonly SearchGroup[]
  query: string
  /**
   * Counts through all groups, not within one, and so does the number given to onHighlight.
   */
  index: number
  onHighlight: (index: number) => void
  onChoose: (result: SearchResult) => void
}

export function ResultList({ id, groups, query, index, onHighlight, onChoose }: ResultListProps) {
  const { t } = useTranslation('workspace')
  const count = countOf(groups)
  const list = useHighlightInView(index, count)
  // One memory serves the whole list: an entry that scrolls under the pointer is compared with the
  // position last seen over any other.
  const hasPointerMoved = usePointerMoves()

  // Both parts stay in the page whatever the count. Screen readers announce a status when its text
  // changes, which works reliably only if the element was there before, and the input's
  // aria-controls keeps pointing at an existing list.
  return (
    <>
      <div
        hidden={count === 0}
        ref={list}
        id={id}
        role="listbox"
        aria-label={t('search.title')}
        className={cn(
          // The gutter of the scrollbar is the margin on that side.
          'w-full overflow-y-auto border-outline py-2 pl-2.5 [scrollbar-gutter:stable]',
          'md:w-[55%] md:border-r',
        )}
        // The keyboard stays in the search field, whatever is clicked.
        onMouseDown={(event) => event.preventDefault()}
      >
        {groups.map(({ label, results }, groupIndex) => {
          // The number of entries in the groups before this one. After groups of 6 and 3 the third
          // starts at 9, and its second entry is number 10.
          const first = countOf(groups.slice(0, groupIndex))
          const heading = t(`search.groups.${GROUP_HEADINGS[label]}`)
          return (
            <div key={label} role="group" aria-label={heading} className="not-first:mt-2">
              <p aria-hidden className="px-2.5 py-1.5 text-caption text-on-surface-muted">
                {heading}
              </p>
              {results.map((result, place) => {
                const own = first + place
                return (
                  <ResultEntry
                    key={`${result.kind}:${result.id}`}
                    id={optionIdOf(id, own)}
                    result={result}
                    index={own}
                    isHighlighted={own === index}
                    onPointerMove={(event) => hasPointerMoved(event) && onHighlight(own)}
                    onChoose={() => onChoose(result)}
                  />
                )
              })}
            </div>
          )
        })}
      </div>
      <p
        role="status"
        className={
          count === 0 ? 'px-5 py-5 text-body-2 wrap-anywhere text-on-surface-muted' : 'sr-only'
        }
      >
        {count === 0 && t('search.empty', { query })}
      </p>
    </>
  )
}

function countOf(groups: readonly SearchGroup[]): number {
  return groups.reduce((sum, { results }) => sum + results.length, 0)
}

type ResultEntryProps = {
  id: string
  result: SearchResult
  index: number
  isHighlighted: boolean
  onPointerMove: (event: PointerEvent) => void
  onChoose: () => void
}

/**
 * Stays out of the tab order, because the focus belongs in the search field; the highlight is told
 * through aria-selected and the colours alone. An empty title is replaced by the text for a
 * project that has no name yet.
 */
function ResultEntry({
  id,
  result,
  index,
  isHighlighted,
  onPointerMove,
  onChoose,
}: ResultEntryProps) {
  const { t } = useTranslation('workspace')
  return (
    <Button
      id={id}
      role="option"
      aria-selected={isHighlighted}
      tabIndex={-1}
      variant="ghost"
      intent="neutral"
      size="sm"
      data-index={index}
      data-state={isHighlighted ? 'on' : 'off'}
      className={cn(
        'h-11 w-full justify-start gap-3 px-2.5 font-normal tracking-normal text-on-surface hover:bg-transparent [&_svg]:size-3.5',
        isHighlighted &&
          'bg-neutral-container hover:bg-neutral-container dark:bg-neutral-container-hovered dark:hover:bg-neutral-container-hovered',
      )}
      onPointerMove={onPointerMove}
      onClick={onChoose}
    >
      <ResultIcon result={result} className="text-on-surface-muted" />
      <span className="min-w-0 flex-1 truncate text-left">
        {result.title || t('project.naming')}
      </span>
      {result.kind === 'theme' && result.isActive && <CheckIcon />}
    </Button>
  )
}

/**
 * The palette and the list both build the id here; if they differed, aria-activedescendant would
 * point at nothing.
 */
export function optionIdOf(listId: string, index: number): string {
  return `${listId}-${index}`
}

/** Scrolls the highlighted entry into view; at both ends the headings and margins show as well. */
function useHighlightInView(index: number, count: number) {
  const list = useRef<HTMLDivElement>(null)
  // Runs on a change of count too: typing can leave the index at 0 while the list below it becomes
  // another one.
  useEffect(() => {
    const element = list.current
    if (!element) return
    // Scrolling to the nearest edge would stop at the entry itself and leave the first heading cut
    // off. A single result is first and last at once, and the top wins.
    if (index === 0) element.scrollTop = 0
    else if (index === count - 1) element.scrollTop = element.scrollHeight
    else element.querySelector(`[data-index="${index}"]`)?.scrollIntoView({ block: 'nearest' })
  }, [index, count])
  return list
}

/** Tells a moving pointer from one that rests while the list scrolls under it. */
function usePointerMoves(): (event: PointerEvent) => boolean {
  const last = useRef<{ x: number; y: number }>(undefined)
  return ({ screenX: x, screenY: y }) => {
    // The first event has nothing to compare with and counts as a move. After that (500, 300)
    // followed by (500, 300) is a pointer at rest, since scrolling the list does not change its
    // place on the screen.
    const hasMoved = last.current?.x !== x || last.current.y !== y
    last.current = { x, y }
    return hasMoved
  }
}
