/*
 * Shows a search dialog in which the focus stays in the input while a highlight moves through the
 * results. The query yields groups, which are flattened so that one index counts across all of
 * them; the list gets that index, the preview and the footer the result it points at. Enter and a
 * click both lead to choose, which closes the palette before it acts. Whether the palette is open
 * is shared through useWorkspaceSearch, while the query and the index live here and are reset on
 * closing.
 */
import { CornerDownLeftIcon } from 'lucide-react'
import { type KeyboardEvent, useId, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'

import {
  Dialog,
  DialogContent,
  DialogOverlay,
  DialogPortal,
  DialogTitle,
  Kbd,
  nestedSheetLayers,
} from '../../design-system/index.ts'
import { useTheme } from '../../foundation/theme/index.ts'
import { optionIdOf, ResultList } from './result-list.tsx'
import type { SearchResult } from './search-groups.ts'
import { SearchResultPreview } from './search-result-preview.tsx'
import { useSearchSources } from './use-search-sources.ts'
import { useWorkspaceSearch } from './workspace-search.tsx'

/**
 * Keyed by the kind of result. The footer adds the prefix, so a folder reads its label from
 * search.open_folder.
 */
const ACTION_LABELS = {
  project: 'open_project',
  folder: 'open_folder',
  navigate: 'go',
  theme: 'apply',
} as const

// The shortcut works over an open dialog or sheet as well, which must not hide the palette.
const LAYERS = nestedSheetLayers(true)

/** Finds a project, a folder, a page or a theme and goes there. */
export function CommandPalette() {
  const { t } = useTranslation('workspace')
  const { isOpen, close } = useWorkspaceSearch()
  const [query, setQuery] = useState('')
  const [index, setIndex] = useState(0)
  const [wasOpen, setWasOpen] = useState(isOpen)
  // Setting state during render makes React render again before it shows anything, so a change of
  // isOpen is handled without an effect. The reset belongs to closing, and the next opening starts
  // with an empty field and the first entry.
  if (wasOpen !== isOpen) {
    setWasOpen(isOpen)
    if (!isOpen) {
      setQuery('')
      setIndex(0)
    }
  }

  const groups = useSearchSources(query, isOpen)
  const results = groups.flatMap((group) => group.results)
  // The results can shrink while the index stays: index 7 with 3 results shows entry 2. With no
  // results it is 0, and highlighted is undefined.
  const shownIndex = Math.min(index, Math.max(results.length - 1, 0))
  const highlighted = results[shownIndex]
  const act = useAct()
  // Ties the input to the list for screen readers. As the focus does not move to the options,
  // aria-activedescendant names the highlighted one, by the same optionIdOf that the list uses for
  // its entries.
  const listId = useId()
  const field = useRef<HTMLInputElement>(null)

  // At once, not with the next frame: people type as soon as they have pressed the shortcut.
  const focusField = () => {
    field.current?.focus()
    return false
  }

  const choose = (result: SearchResult | undefined) => {
    // Enter without any result ends here, and the palette stays open.
    if (!result) return
    // The palette gives its place in the history back before another page takes one.
    flushSync(close)
    // The result was handed in, so the reset of query and index on closing cannot change what is
    // acted on.
    act(result)
  }
  const onKeyDown = (event: KeyboardEvent) => {
    // Enter and the arrows may belong to an input method that is still composing a word.
    if (event.nativeEvent.isComposing) return
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    // Other keys go on to the input. Enter, Tab and the arrows are stopped below, as Tab would
    // move the focus away and the arrows would move the caret.
    if (step === undefined && event.key !== 'Enter' && event.key !== 'Tab') return
    event.preventDefault()
    if (event.key === 'Enter') choose(highlighted)
    if (step === undefined) return
    const count = Math.max(results.length, 1)
    // Adding count keeps the remainder from turning negative: with 9 results, up from 0 gives (0 -
    // 1 + 9) % 9 = 8, and down from 8 gives 0. The step starts from shownIndex, the entry that is
    // seen, since index may lie past the end. An empty list counts as 1, which avoids a remainder
    // by zero.
    setIndex((shownIndex + step + count) % count)
  }

  return (
    <Dialog open={isOpen} onOpenChange={close}>
      <DialogPortal>
        <DialogOverlay style={{ zIndex: LAYERS?.overlay }} />
        <DialogContent
          size="lg"
          className="h-120 max-w-[min(768px,100vw-32px)] gap-0 overflow-hidden p-0 not-has-data-dialog-footer:pb-0"
          style={{ zIndex: LAYERS?.content }}
          initialFocus={focusField}
          onKeyDown={onKeyDown}
        >
          <DialogTitle className="sr-only">{t('search.title')}</DialogTitle>
          <input
            ref={field}
            type="search"
            role="combobox"
            aria-expanded
            aria-controls={listId}
            aria-activedescendant={highlighted && optionIdOf(listId, shownIndex)}
            aria-label={t('search.title')}
            placeholder={t('search.placeholder')}
            value={query}
            onChange={(event) => {
              setQuery(event.target.value)
              // The old place means nothing among new results, so each change of the query returns
              // to the first.
              setIndex(0)
            }}
            className="h-13 w-full shrink-0 border-b border-outline bg-transparent px-5 text-body-1 outline-none placeholder:text-on-surface-muted [&::-webkit-search-cancel-button]:hidden"
          />
          <div className="flex min-h-0 flex-1">
            <ResultList
              id={listId}
              groups={groups}
              query={query}
              index={shownIndex}
              onHighlight={setIndex}
              onChoose={choose}
            />
            {highlighted && (
              <div className="hidden min-w-0 flex-1 overflow-y-auto p-3 md:block">
                <SearchResultPreview result={highlighted} />
              </div>
            )}
          </div>
          <PaletteFooter highlighted={highlighted} />
        </DialogContent>
      </DialogPortal>
    </Dialog>
  )
}

/** What choosing an entry does once the palette is closed. */
function useAct(): (result: SearchResult) => void {
  const navigate = useNavigate()
  const { setTheme } = useTheme()
  return (result) => {
    // A theme is applied on the spot and has no page; the other kinds carry an href.
    if (result.kind === 'theme') setTheme(result.id)
    else void navigate(result.href)
  }
}

/**
 * Names what Enter would do with the highlighted entry. Without one the hint goes, but the bar
 * stays and the palette keeps its layout.
 */
function PaletteFooter({ highlighted }: { highlighted: SearchResult | undefined }) {
  const { t } = useTranslation('workspace')
  return (
    <div className="flex h-11 shrink-0 items-center justify-between border-t border-outline px-4">
      <img src="/brand/isotype.svg" alt="" width={18} height={16} className="opacity-60" />
      {highlighted && (
        <span className="flex items-center gap-2 text-caption">
          {t(`search.${ACTION_LABELS[highlighted.kind]}`)}
          <Kbd size="sm" variant="outline">
            <CornerDownLeftIcon aria-hidden className="size-3" />
          </Kbd>
        </span>
      )}
    </div>
  )
}
