/*
 * Turns a project's address into the place where the project can be seen. The project is loaded
 * first, its origin run second, and the run's origin decides the outcome: a conversation leads to
 * its results page, and a project without one gets a message with a link to the editor. Failures
 * get a message of their own, and a spinner covers the time until an answer is known.
 */
import { skipToken, useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { Link, Navigate, useParams } from 'react-router'

import { Button, Spinner } from '../../../design-system/index.ts'
import { clipQueryKeys, useProjectQuery } from '../../../features/clip-documents/index.ts'
import { ProjectNotFoundError, useDomain } from '../../../foundation/api/index.ts'
import { appPath, useAppLocale } from '../../../foundation/locale/index.ts'
import { ProjectViewMessage } from '../screens/index.ts'
import { resultPathOf } from './result-path.ts'

export function ProjectRoute() {
  return <ProjectViewError projectId={useParams().projectId!} />
}

/** Sends the person to the conversation that made a project, or says why there is none. */
export function ProjectViewError({ projectId }: { projectId: string }) {
  const { t } = useTranslation('projects')
  const locale = useAppLocale()
  const { domain } = useDomain()
  const project = useProjectQuery(projectId)
  const runId = project.data?.originRunId
  // Waits for the project: without a run id skipToken keeps the query from running and its data
  // stays undefined.
  const conversation = useQuery({
    queryKey: clipQueryKeys.run(runId ?? ''),
    queryFn: runId ? () => domain.getAgentRunsContext().get(runId) : skipToken,
    // Null means a run that no conversation started, while undefined still means not loaded; the
    // checks below rely on that difference.
    select: ({ origin }) => (origin.kind === 'CONVERSATION' ? origin.id : null),
  })
  const linkTo = (to: string, label: string) => (
    <Button asChild>
      <Link to={to}>{label}</Link>
    </Button>
  )

  // Has to come before the general error check, which would offer a retry for a project that is
  // not there.
  if (project.error instanceof ProjectNotFoundError) {
    const back = linkTo(appPath('projects', {}, locale), t('view.back'))
    return <ProjectViewMessage title={t('view.not_found')} action={back} />
  }
  if (project.isError || conversation.isError) {
    const retry = () => {
      void project.refetch()
      // Without a run there is no query function to call, so only the project is fetched again.
      if (runId) void conversation.refetch()
    }
    const action = <Button onClick={retry}>{t('try_again')}</Button>
    return <ProjectViewMessage title={t('view.load_failed')} action={action} />
  }
  // Asking for project.data first keeps a project that is still loading from passing as one
  // without a run.
  if ((project.data && !runId) || conversation.data === null) {
    // Beside a conversation, the editor leaves much of its work to the assistant.
    const open = linkTo(appPath('editor', { id: projectId }, locale), t('view.open_editor'))
    return <ProjectViewMessage title={t('view.no_conversation')} action={open} />
  }
  if (conversation.data) {
    // Replacing the history entry lets Back skip this address, which would only redirect again.
    return <Navigate replace to={resultPathOf(conversation.data, projectId, locale)} />
  }
  return (
    <main className="grid min-h-dvh place-items-center bg-background text-on-surface-muted">
      <Spinner />
    </main>
  )
}
