/*
 * Draws the details of one search result. Projects get their own layout with a thumbnail or icon,
 * status, dates and, where there is any, a summary of their content. Other kinds share a large
 * icon and a title, to which folders add their project count. Labelled values go through Detail in
 * both layouts, so they have to stand inside a dl.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { type TranslationKey, useAppLocale } from '../../foundation/locale/index.ts'
import type { SidebarItem } from '../library/index.ts'
import { formatRelativeTime } from '../relative-time.ts'
import { DemoThumbnail } from '../thumbnails/index.ts'
import { ResultIcon } from './result-icon.tsx'
import type { SearchResult } from './search-groups.ts'

const LARGE_ICON = 'size-10 text-on-surface-muted'

export function SearchResultPreview({ result }: { result: SearchResult }) {
  const { t } = useTranslation('workspace')
  // The translation hook above runs before this return, so the order of hooks stays the same when
  // the result changes kind. The check also narrows the type to what ProjectPreview accepts.
  if (result.kind === 'project') return <ProjectPreview result={result} />
  return (
    <div className="flex flex-col gap-4">
      <div className="grid aspect-16/10 place-items-center rounded-extra-large border border-outline bg-surface-variant">
        <ResultIcon result={result} className={LARGE_ICON} strokeWidth={1.4} />
      </div>
      <p className="text-headline-2 font-semibold">{result.title}</p>
      {result.kind === 'folder' && (
        <dl>
          <Detail label={t('search.preview.projects')}>{result.count}</Detail>
        </dl>
      )}
    </div>
  )
}

type ProjectResult = Extract<SearchResult, { kind: 'project' }>

function ProjectPreview({ result }: { result: ProjectResult }) {
  // No namespace is bound here, because the keys come from both common and workspace; each has to
  // carry its prefix, as those from statusKeyOf do.
  const { t } = useTranslation()
  const { project } = result
  const locale = useAppLocale()
  const timeOf = (date: string) => formatRelativeTime(date, locale, t('common:just_now'))
  return (
    <div className="flex flex-col gap-4">
      <div className="flex h-50 items-center justify-center overflow-hidden rounded-extra-large bg-surface-variant">
        {project.thumbnailUrl ? (
          <DemoThumbnail src={project.thumbnailUrl} width={340} height={200} />
        ) : (
          <ResultIcon result={result} className={LARGE_ICON} strokeWidth={1.4} />
        )}
      </div>
      <p className="line-clamp-2 shrink-0 text-headline-2 font-semibold wrap-anywhere">
        {project.name || t('workspace:project.naming')}
      </p>
      <dl className="grid grid-cols-2 gap-x-4 gap-y-3">
        {project.content && (
          <Detail label={t('workspace:search.preview.content')}>
            <ProjectContent content={project.content} />
          </Detail>
        )}
        <Detail label={t('workspace:search.preview.status')}>{t(statusKeyOf(project))}</Detail>
        <Detail label={t('workspace:search.preview.created')}>{timeOf(project.createdAt)}</Detail>
        <Detail label={t('workspace:search.preview.edited')}>{timeOf(project.modifiedAt)}</Detail>
      </dl>
    </div>
  )
}

function statusKeyOf({ isGenerating, isFailed }: SidebarItem): TranslationKey {
  // Failure is asked first: a failed project has usually stopped generating, and would otherwise
  // fall through to "ready".
  if (isFailed) return 'workspace:project.failed'
  return `workspace:home.projects.${isGenerating ? 'generating' : 'ready'}`
}

function ProjectContent({ content }: { content: NonNullable<SidebarItem['content']> }) {
  const { t } = useTranslation('workspace')
  // A part that does not apply becomes false and is filtered out, so no stray separator is left.
  // Three clips and an edited video give two parts joined by a dot.
  const parts = [
    content.clips > 0 && t('home.projects.clips', { count: content.clips }),
    content.hasEditedVideo && t('home.projects.edited_video'),
  ].filter(Boolean)
  // With no clips and no edited video the joined text is empty, which is falsy, so the "not
  // generated" text takes its place.
  return parts.join(' · ') || t('home.projects.not_generated')
}

function Detail({ label, children }: { label: string; children: ReactNode }) {
  return (
    <div className="min-w-0 text-caption">
      <dt className="text-on-surface-muted">{label}</dt>
      <dd className="font-medium">{children}</dd>
    </div>
  )
}
