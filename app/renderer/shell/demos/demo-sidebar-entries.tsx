import { ScissorsIcon, WandSparklesIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Link, useLocation } from 'react-router'

import { cn } from '../../design-system/index.ts'
import type { TranslationKey } from '../../foundation/locale/index.ts'
import { DemoThumbnail } from '../thumbnails/index.ts'
import { useDemoShowcasePath } from './use-demo-showcase-path.ts'

export type DemoMenuEntry = {
  id: string
  kind: 'edit' | 'clips'
  titleKey: TranslationKey
  thumbnailUrl: string
}

const KINDS = ['edit', 'clips'] as const
const KIND_ICONS = { edit: WandSparklesIcon, clips: ScissorsIcon }

export type DemoSidebarEntriesProps = {
  entries: readonly DemoMenuEntry[]
  layout: 'rows' | 'list' | 'tiles'
}

/** Links to the demos, as narrow rows under their kind, as a list, or as tiles. */
export function DemoSidebarEntries({ entries, layout }: DemoSidebarEntriesProps) {
  const { t } = useTranslation('workspace')
  if (layout === 'rows') {
    return KINDS.map((kind) => {
      const Drawing = KIND_ICONS[kind]
      return (
        <section key={kind} className="[section+&]:mt-2">
          <h3 className="flex items-center gap-2 px-2.5 py-2 text-caption font-medium text-on-surface-muted">
            <Drawing aria-hidden className="size-3.5" />
            {t(`demos.sections.${kind}`)}
          </h3>
          {entries
            .filter((entry) => entry.kind === kind)
            .map((entry) => (
              <DemoRow key={entry.id} entry={entry} isLarge={false} />
            ))}
        </section>
      )
    })
  }
  if (layout === 'list') {
    return entries.map((entry) => <DemoRow key={entry.id} entry={entry} isLarge />)
  }
  return entries.map((entry) => <DemoTile key={entry.id} entry={entry} />)
}

function DemoRow({ entry, isLarge }: { entry: DemoMenuEntry; isLarge: boolean }) {
  const { t } = useTranslation()
  const path = useDemoShowcasePath()(entry.id)
  const { pathname } = useLocation()
  return (
    <Link
      to={path}
      aria-current={pathname === path ? 'page' : undefined}
      className={cn(
        'focus-ring flex items-center gap-2.5 rounded-large px-2.5 text-body-2 hover:bg-wash/5 aria-[current]:bg-neutral-container',
        isLarge ? 'h-14' : 'h-10',
      )}
    >
      <img
        src={entry.thumbnailUrl}
        alt=""
        loading="lazy"
        className={cn(
          'rounded-medium bg-neutral-container object-cover',
          isLarge ? 'h-10 w-16' : 'h-7 w-10',
        )}
      />
      <span className="min-w-0 flex-1 truncate">{t(entry.titleKey)}</span>
      {isLarge && (
        <span className="text-caption text-on-surface-muted">
          {t(`workspace:demos.kinds.${entry.kind}`)}
        </span>
      )}
    </Link>
  )
}

function DemoTile({ entry }: { entry: DemoMenuEntry }) {
  const { t } = useTranslation()
  const pathOf = useDemoShowcasePath()
  const Drawing = KIND_ICONS[entry.kind]
  const title = t(entry.titleKey)
  return (
    <Link to={pathOf(entry.id)} title={title} className="focus-ring block rounded-extra-large">
      <span className="relative block aspect-16/10 overflow-hidden rounded-extra-large bg-surface-variant">
        <DemoThumbnail src={entry.thumbnailUrl} width={360} height={225} />
        <span className="absolute top-2 left-2 flex items-center gap-1.5 rounded-full bg-black/70 px-2 py-1 text-caption text-white">
          <Drawing aria-hidden className="size-3.5" />
          {t(`workspace:demos.kinds.${entry.kind}`)}
        </span>
      </span>
      <span className="mt-2 block truncate text-body-2 font-medium">{title}</span>
      <span className="block text-caption text-on-surface-muted">{t('workspace:demos.meta')}</span>
    </Link>
  )
}
