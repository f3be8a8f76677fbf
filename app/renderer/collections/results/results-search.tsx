import { SearchIcon, XIcon } from 'lucide-react'
import { type ReactNode, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'

import { CompactButton, IconButton, Spinner } from '../../design-system/index.ts'

type ResultsSearchFieldProps = {
  search: string
  onSearch: (text: string) => void
  filters?: ReactNode
}

/** A button beside the filters that opens into a field in their place. */
export function ResultsSearchField({ search, onSearch, filters }: ResultsSearchFieldProps) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'results' })
  const [isOpened, setOpened] = useState(false)
  const opener = useRef<HTMLButtonElement>(null)
  const input = useRef<HTMLInputElement>(null)

  function open(): void {
    flushSync(() => setOpened(true))
    input.current?.focus()
  }
  function close(): void {
    flushSync(() => {
      onSearch('')
      setOpened(false)
    })
    opener.current?.focus()
  }

  if (!isOpened && !search) {
    return (
      <div className="@container shrink-0">
        <div className="flex min-h-10 items-start justify-end gap-0.5 px-3 py-1.5 @max-[20.5rem]:flex-wrap">
          {filters}
          <CompactButton
            ref={opener}
            tone="ghost"
            className="w-7 px-0"
            aria-label={t('search_label')}
            onClick={open}
          >
            <SearchIcon aria-hidden />
          </CompactButton>
        </div>
      </div>
    )
  }
  return (
    <div className="mx-3 my-1 flex h-8 shrink-0 items-center gap-2 rounded-field border border-outline-field bg-surface pr-1 pl-2.5 focus-within:border-main">
      <SearchIcon aria-hidden className="size-3.5 shrink-0 text-on-surface-muted" />
      <input
        ref={input}
        type="search"
        value={search}
        aria-label={t('search_label')}
        placeholder={t('search_placeholder')}
        className="min-w-0 flex-1 bg-transparent text-body-2 outline-none placeholder:text-on-surface-muted [&::-webkit-search-cancel-button]:hidden"
        onChange={({ target }) => {
          setOpened(true)
          onSearch(target.value)
        }}
        onKeyDown={(event) => {
          if (event.key !== 'Escape') return
          event.stopPropagation()
          close()
        }}
      />
      <IconButton size="xs" variant="ghost" aria-label={t('search_clear')} onClick={close}>
        <XIcon />
      </IconButton>
    </div>
  )
}

type EmptySearchProps = { query: string; isReadingSpeech: boolean; onClear: () => void }

export function EmptySearch({ query, isReadingSpeech, onClear }: EmptySearchProps) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'results' })
  if (isReadingSpeech) return <Spinner intent="main" className="mx-auto my-10" />
  return (
    <div role="status" className="flex flex-col items-center gap-1 px-4 py-10 text-center">
      <p className="text-body-2 font-semibold wrap-anywhere">{t('search_empty', { query })}</p>
      <p className="text-caption text-on-surface-muted">{t('search_empty_hint')}</p>
      <CompactButton className="mt-3" onClick={onClear}>
        {t('search_clear')}
      </CompactButton>
    </div>
  )
}
