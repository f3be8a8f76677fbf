/*
 * Holds the full-window pages for a project or document that cannot be shown. Callers hand in
 * translated titles and a ready-made action, so these pages decide nothing about what happens
 * next.
 */
import { FileWarningIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'

import { Button, EmptyStateCard } from '../../../design-system/index.ts'
import { useAppPaths } from '../../../foundation/locale/index.ts'

type MessageProps = { title: string; action: ReactNode }

/**
 * Adds no link of its own: the action passed in is the only way on from here.
 */
export function ProjectViewMessage({ title, action }: MessageProps) {
  return (
    <main className="grid min-h-dvh place-items-center bg-background p-6">
      <div className="w-full max-w-md">
        <EmptyStateCard illustration="/images/icons/search-empty.svg" title={title}>
          {action}
        </EmptyStateCard>
      </div>
    </main>
  )
}

/**
 * Builds on the failure page and adds a retry beside its link back; the reason is shown as it was
 * given, without translation.
 */
export function DocumentLoadError({ reason, onRetry }: { reason?: string; onRetry: () => void }) {
  const { t } = useTranslation('projects')
  const action = <Button onClick={onRetry}>{t('try_again')}</Button>
  return <FailurePage title={t('view.document_failed')} details={reason} action={action} />
}

/**
 * The link to the projects is there with or without an action. Details keep their line breaks,
 * wrap anywhere and scroll beyond 40 percent of the window's height, so a long error cannot push
 * the buttons far away. An empty string shows no box.
 */
export function FailurePage(props: { title: string; details?: string; action?: ReactNode }) {
  const { t } = useTranslation('projects')
  const { projects } = useAppPaths()
  return (
    <MessagePage>
      <span className="grid size-16 place-items-center rounded-full bg-error/12 text-error">
        <FileWarningIcon className="size-7" />
      </span>
      <div role="alert" className="flex w-full flex-col gap-4">
        <h1 className="text-headline-2 text-balance">{props.title}</h1>
        {props.details && (
          <pre className="max-h-[40dvh] overflow-auto rounded-extra-large border border-outline bg-surface p-4 text-left text-caption wrap-anywhere whitespace-pre-wrap text-on-surface-muted select-text">
            {props.details}
          </pre>
        )}
      </div>
      <div className="flex gap-2">
        <Button asChild variant="tinted" intent="basic">
          <Link to={projects}>{t('view.back')}</Link>
        </Button>
        {props.action}
      </div>
    </MessagePage>
  )
}

function MessagePage({ children }: { children: ReactNode }) {
  return (
    <main className="grid min-h-dvh place-items-center bg-background p-6">
      <div className="flex w-full max-w-xl flex-col items-center gap-6 text-center">{children}</div>
    </main>
  )
}
