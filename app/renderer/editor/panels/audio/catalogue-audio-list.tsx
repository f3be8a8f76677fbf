import { mediaFromUrl } from '@kavrix/editor-document'
import { useTranslation } from 'react-i18next'

import { Skeleton, useInfiniteScrollSentinel } from '../../../design-system/index.ts'
import type { CatalogPage } from '../../../foundation/api/index.ts'
import {
  insertMediaAtPlayhead,
  insertMusicAtPlayhead,
  writeMediaDrag,
} from '../../commands/index.ts'
import type { EditorHost } from '../../host/index.ts'
import { type AudioEntry, AudioPreviewList } from '../../media/grids/index.ts'
import { useCatalogPages } from '../catalog/index.ts'
import type { AudioMood } from './audio-category-tile.tsx'

const PAGE_SIZES = { music: 50, sfx: 200 }
const PLACEHOLDERS = 8

export type AudioKind = keyof typeof PAGE_SIZES

const entriesOf = ({ items }: CatalogPage): AudioEntry[] =>
  items.flatMap(({ itemId: id, name, durationMs, variant: { fileUrl: url } }) =>
    url ? { id, name, url, duration: (durationMs ?? 0) / 1_000 } : [],
  )

function useAudioCatalogPages(kind: AudioKind, mood: AudioMood | undefined) {
  const facets = mood ? [{ facet: 'mood', value: mood }] : []
  return useCatalogPages(kind, { facets, limit: PAGE_SIZES[kind], select: entriesOf })
}

type CatalogueAudioListProps = { host: EditorHost; kind: AudioKind; mood?: AudioMood }

export function CatalogueAudioList({ host, kind, mood }: CatalogueAudioListProps) {
  const { t } = useTranslation('editor')
  const query = useAudioCatalogPages(kind, mood)
  const sentinel = useInfiniteScrollSentinel(query)
  const entries = query.data?.pages.flat() ?? []
  const insert = kind === 'music' ? insertMusicAtPlayhead : insertMediaAtPlayhead

  if (query.isPending) return <PlaceholderRows count={PLACEHOLDERS} />
  if (entries.length === 0) {
    return (
      <div className="flex flex-col gap-1 py-10 text-center">
        <p className="text-body-2 font-semibold">{t('audio_sidebar.no_results')}</p>
        <p className="text-caption text-on-surface-muted">
          {t('audio_sidebar.no_results_description')}
        </p>
      </div>
    )
  }
  return (
    <div className="-mr-1.5 -ml-2.5">
      <AudioPreviewList
        audios={entries}
        draggable
        onAudioClick={({ url, name }, event) => {
          event.stopPropagation()
          host.run(async () =>
            insert(host, await host.media.import(mediaFromUrl(url, 'audio', name))),
          )
        }}
        onAudioDragStart={({ url, name }, event) =>
          writeMediaDrag(event, { from: 'catalogue', kind: 'audio', url, name })
        }
      />
      <div ref={sentinel} className="px-2.5">
        {query.isFetchingNextPage && <PlaceholderRows count={1} />}
      </div>
    </div>
  )
}

function PlaceholderRows({ count }: { count: number }) {
  return (
    <div className="flex flex-col gap-1">
      {Array.from({ length: count }, (_, index) => (
        <div key={index} className="flex h-15 items-center gap-2.5">
          <Skeleton className="size-10 rounded-full" />
          <Skeleton className="h-8 flex-1 rounded-medium" />
        </div>
      ))}
    </div>
  )
}
