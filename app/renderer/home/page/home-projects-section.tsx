import { ArrowRightIcon, SearchIcon } from 'lucide-react'
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'

import { RunResultCard } from '../../assistant/runs/index.ts'
import { Button, formatDurationText, TabList } from '../../design-system/index.ts'
import { useAppLocale, useAppPaths } from '../../foundation/locale/index.ts'
import { LibraryLoadFailure } from '../../shell/library/index.ts'
import {
  filterHomeProjects,
  HOME_PROJECT_TABS,
  homeProjectHref,
  type HomeProjectTab,
  useHomeProjects,
} from './home-projects.ts'

export function HomeProjectsSection() {
  const { t } = useTranslation('workspace', { keyPrefix: 'home.projects' })
  const locale = useAppLocale()
  const paths = useAppPaths()
  const { projects, isLoading, hasFailed, retry } = useHomeProjects()
  const section = useRef<HTMLElement>(null)
  const [tab, setTab] = useState<HomeProjectTab>('mine')
  const [search, setSearch] = useState('')
  const rows = filterHomeProjects(projects, tab, search)

  const bringIntoView = () =>
    section.current?.scrollIntoView({ behavior: 'smooth', block: 'start' })

  function showTab(id: HomeProjectTab): void {
    setTab(id)
    bringIntoView()
  }

  function searchFor(words: string): void {
    setSearch(words)
    // Scrolling that begins within a keystroke is lost to the field's own.
    requestAnimationFrame(bringIntoView)
  }

  return (
    <section
      ref={section}
      aria-label={t('label')}
      className="relative mx-3 min-h-[100cqh] rounded-t-card border border-b-0 border-outline bg-surface px-4 pb-[max(2rem,calc(var(--toast-room,-6rem)+6rem))] shadow-large lg:mx-6 lg:px-6"
    >
      <div className="flex min-h-16 flex-wrap items-center gap-x-2 gap-y-1 py-2">
        <SearchField search={search} onChange={searchFor} />
        <TabList
          look="pills"
          ariaLabel={t('label')}
          tabs={HOME_PROJECT_TABS.map((id) => ({ value: id, label: t(id) }))}
          value={tab}
          onChange={showTab}
        />
        <Button asChild variant="ghost" intent="neutral" size="sm" shape="pill" className="ml-auto">
          <Link to={paths.projects}>
            {t('see_all')}
            <ArrowRightIcon />
          </Link>
        </Button>
      </div>
      {hasFailed && <LibraryLoadFailure onRetry={retry} />}
      {!isLoading && !hasFailed && rows.length === 0 && (
        <p className="py-16 text-center text-body-2 wrap-anywhere text-on-surface-muted">
          {search ? t('no_match', { query: search }) : t('empty')}
        </p>
      )}
      <div className="mt-2 grid grid-cols-2 gap-4 lg:grid-cols-4">
        {rows.map((project) => (
          <RunResultCard
            key={project.projectId}
            title={project.title}
            meta={project.durationMs ? formatDurationText(project.durationMs / 1000) : t('ready')}
            href={homeProjectHref(project, locale)}
            thumbnailUrl={project.posterUrl}
          />
        ))}
      </div>
    </section>
  )
}

function SearchField({ search, onChange }: { search: string; onChange: (search: string) => void }) {
  const { t } = useTranslation('workspace', { keyPrefix: 'home.projects' })
  return (
    <label className="flex h-9 w-48 items-center gap-2 rounded-full border border-outline px-3 text-body-2 transition-colors focus-within:border-main">
      <SearchIcon aria-hidden className="size-4 shrink-0 text-on-surface-muted" />
      <input
        role="searchbox"
        aria-label={t('search_label')}
        placeholder={t('search')}
        value={search}
        onChange={({ target }) => onChange(target.value)}
        className="min-w-0 flex-1 bg-transparent outline-none placeholder:text-on-surface-muted"
      />
    </label>
  )
}
