import { useTranslation } from 'react-i18next'
import { isRouteErrorResponse, Link, useRouteError } from 'react-router'

import { Button } from '../../design-system/index.ts'
import {
  type CatalogNamespace,
  appPath,
  useAppLocale,
  useNamespacesReady,
} from '../../foundation/locale/index.ts'
import { pageTitleOf } from '../../shell/route-meta.ts'

const ERROR_PAGE_NAMESPACES: readonly CatalogNamespace[] = ['not_found', 'error']

/** Stands in place of every provider of the page, so it needs the translations and the router alone. */
export function RootErrorBoundary() {
  const error = useRouteError()
  const { t } = useTranslation()
  const isReady = useNamespacesReady(ERROR_PAGE_NAMESPACES)
  if (!isReady) return null

  const isNotFound = isRouteErrorResponse(error) && error.status === 404
  return (
    <>
      <title>{pageTitleOf(t(isNotFound ? 'not_found:seo.title' : 'error:error.title'))}</title>
      <meta name="robots" content="noindex,nofollow" />
      {isNotFound ? <NotFoundView /> : <ErrorView />}
    </>
  )
}

function ErrorView() {
  const { t } = useTranslation('error')
  return (
    <AppErrorPage
      emoji={'\u26A0\uFE0F'}
      title={t('error.title')}
      description={t('error.description')}
      action={t('error.button')}
    />
  )
}

function NotFoundView() {
  const { t } = useTranslation('not_found')
  return (
    <AppErrorPage
      emoji={'\u{1F440}'}
      title={t('empty_state_v2.title')}
      description={t('empty_state_v2.description')}
      action={t('empty_state_v2.button')}
    />
  )
}

type AppErrorPageProps = { emoji: string; title: string; description: string; action: string }

function AppErrorPage({ emoji, title, description, action }: AppErrorPageProps) {
  const locale = useAppLocale()
  return (
    <main className="flex min-h-dvh flex-col items-center justify-center gap-4 p-6 text-center">
      <span aria-hidden className="text-[4rem] leading-none">
        {emoji}
      </span>
      <h1 className="text-headline-1 text-balance">{title}</h1>
      <p className="max-w-md text-body-1 text-balance text-on-surface-muted">{description}</p>
      <Button asChild size="lg" shape="pill" className="mt-4">
        <Link to={appPath('index', {}, locale)}>{action}</Link>
      </Button>
    </main>
  )
}
